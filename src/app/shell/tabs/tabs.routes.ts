import { Route, Routes, UrlSegment } from '@angular/router';
import { AuthGuard } from '../../common/auth/auth.guard';
import { RoleGuard } from '../../common/auth/role.guard';
import { InformativeServicesModule } from '../../informative/informative.routes';
import { page } from '../../pages';
import { HomeTabsPage } from './home-tabs.page';

/** Whoever the services are for has a number. The department may add some. */
const ofAudience: Route = { canMatch: [(_: Route, [, { path }]: UrlSegment[]) => /^\d+$/.test(path)] };

const signedIn: Route = { canActivate: [AuthGuard] };

/** Links that were cut off, and where they still lead. */
const cutOff = (paths: string[], redirectTo: string): Routes =>
  paths.map((path) => ({ path, redirectTo, pathMatch: 'full' }));

/** Every request page, new or submitted. */
const requests = () => import('../../eservices/authanticated.routes').then((table) => table.AuthanticatedModule);

const tabs: Routes = [
  { path: '', redirectTo: 'home', pathMatch: 'full' },
  page('home', 'BannerPageModule'),
  page('e-services', 'EServicesPageModule'),
  ...cutOff(['services', 'services/forms', 'auth/forms'], 'e-services'),
  ...cutOff(['auth', 'auth/dashboard', 'services/dashboard'], 'dashboard'),
  page('services/:idRequestTarget', 'CardsPageModule', ofAudience),
  page('services/:idRequestTarget/:idRequest/:serviceName', 'ServiceDetailsPagePageModule', ofAudience),
  { path: 'services', loadChildren: requests },
  { path: 'auth', loadChildren: requests, canActivate: [RoleGuard] },
  page('settings', 'SettingsPageModule'),
  page('dashboard', 'HomePageModule', signedIn),
  page('profile', 'ProfilePageModule', signedIn),
  page('profile/edit-profile', 'EditProfilePageModule', signedIn),
  page('profile/edit-profile/:name', 'EditProfilePageModule', signedIn),
  page('add-new-contact', 'AddNewContactPageModule', signedIn),
  page('add-new-contact/:id', 'AddNewContactPageModule', signedIn),
  page('change-password', 'ChangePasswordPageModule', signedIn),
  page('auth/dashboard/services', 'ServicesPageModule'),
  page('auth/dashboard/tickets', 'TicketsPageModule'),
  page('case-management', 'CaseManagementFormPageModule', signedIn),
  page('case-managment/:idRequestNumberForm/:type', 'CaseManagementFormPageModule', signedIn),
  page('terms-conditions', 'TermsConditionsPagePageModule'),
  page('privacy-security-policy', 'PrivacySecurityPolicyPageModule'),
  page('search', 'SearchPageModule'),
  page('faq', 'FaqPageModule'),
  page('mission-and-vission', 'MissionAndVissionPageModule'),
  page('contact-us', 'ContactUsPageModule'),
  page('global-case-mangment', 'GlobalCaseMangmentPageModule'),
  page('my-requests', 'MyRequestsPageModule'),
  ...InformativeServicesModule,
];

export const HomePageModule: Routes = [{ path: '', component: HomeTabsPage, children: tabs }];
