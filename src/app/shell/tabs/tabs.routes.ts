/*
 * Builds the route table of the tab shell. One parent route with an empty path renders the tab
 * page, and its children are the pages shown above the tab bar. Angular tries the children from
 * top to bottom and takes the first match, so their order is part of the logic. Small helpers add
 * conditions to single routes: a numeric check, a sign-in guard and redirects for shortened URLs.
 */
import { Route, Routes, UrlSegment } from '@angular/router';
import { AuthGuard } from '../../common/auth/auth.guard';
import { RoleGuard } from '../../common/auth/role.guard';
import { InformativeServicesModule } from '../../informative/informative.routes';
import { pageRoute } from '../../pages';
import { HomeTabsPage } from './home-tabs.page';

/** Matches only URLs with a numeric ID of a target group, such as individuals or mosque workers. */
const hasAudienceId: Route = {
  canMatch: [(_route: Route, [, audienceSegment]: UrlSegment[]) => /^\d+$/.test(audienceSegment.path)],
};

/**
 * The guard runs after the route has matched, so a refusal ends the navigation. A failed
 * `canMatch`, in contrast, lets Angular try the routes below.
 */
const requiresSignIn: Route = { canActivate: [AuthGuard] };

/** Creates redirects for incomplete URLs, for example if the user has copied only a part of a link. */
const redirectShortUrls = (paths: string[], redirectTo: string): Routes =>
  paths.map((path) => ({ path, redirectTo, pathMatch: 'full' }));

/** Loads the routes of all pages for new and submitted requests. */
const loadRequestRoutes = () =>
  import('../../eservices/authanticated.routes').then((table) => table.AuthanticatedModule);

/**
 * `services/5` passes the numeric check and opens the cards page, while `services/abc` fails it
 * and falls through to the lazy `services` group. The redirects for exactly `services` or `auth`
 * must also stay above these groups, which would otherwise receive the URL first.
 */
const tabs: Routes = [
  { path: '', redirectTo: 'home', pathMatch: 'full' },
  pageRoute('home', 'BannerPageModule'),
  pageRoute('e-services', 'EServicesPageModule'),
  ...redirectShortUrls(['services', 'services/forms', 'auth/forms'], 'e-services'),
  ...redirectShortUrls(['auth', 'auth/dashboard', 'services/dashboard'], 'dashboard'),
  pageRoute('services/:idRequestTarget', 'CardsPageModule', hasAudienceId),
  pageRoute('services/:idRequestTarget/:idRequest/:serviceName', 'ServiceDetailsPagePageModule', hasAudienceId),
  { path: 'services', loadChildren: loadRequestRoutes },
  { path: 'auth', loadChildren: loadRequestRoutes, canActivate: [RoleGuard] },
  pageRoute('settings', 'SettingsPageModule'),
  pageRoute('dashboard', 'HomePageModule', requiresSignIn),
  pageRoute('profile', 'ProfilePageModule', requiresSignIn),
  pageRoute('profile/edit-profile', 'EditProfilePageModule', requiresSignIn),
  pageRoute('profile/edit-profile/:name', 'EditProfilePageModule', requiresSignIn),
  pageRoute('add-new-contact', 'AddNewContactPageModule', requiresSignIn),
  pageRoute('add-new-contact/:id', 'AddNewContactPageModule', requiresSignIn),
  pageRoute('change-password', 'ChangePasswordPageModule', requiresSignIn),
  pageRoute('auth/dashboard/services', 'ServicesPageModule'),
  pageRoute('auth/dashboard/tickets', 'TicketsPageModule'),
  pageRoute('case-management', 'CaseManagementFormPageModule', requiresSignIn),
  pageRoute('case-managment/:idRequestNumberForm/:type', 'CaseManagementFormPageModule', requiresSignIn),
  pageRoute('terms-conditions', 'TermsConditionsPagePageModule'),
  pageRoute('privacy-security-policy', 'PrivacySecurityPolicyPageModule'),
  pageRoute('search', 'SearchPageModule'),
  pageRoute('faq', 'FaqPageModule'),
  pageRoute('mission-and-vission', 'MissionAndVissionPageModule'),
  pageRoute('contact-us', 'ContactUsPageModule'),
  pageRoute('global-case-mangment', 'GlobalCaseMangmentPageModule'),
  pageRoute('my-requests', 'MyRequestsPageModule'),
  ...InformativeServicesModule,
];

/**
 * The empty path consumes no URL segment, so `/home` matches the child `home` directly.
 */
export const HomePageModule: Routes = [{ path: '', component: HomeTabsPage, children: tabs }];
