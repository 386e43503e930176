import { Routes } from '@angular/router';
import { pageRoute } from '../pages';

/** Routes of the Ramadan section. */
export const RamadanAppModule: Routes = [
  { path: '', redirectTo: 'landing-page', pathMatch: 'full' },
  pageRoute('landing-page', 'LandingPagePageModule'),
  pageRoute('about-ramdan-app', 'AboutRamdanAppPageModule'),
  pageRoute('events-calendar', 'EventsCalendarPageModule'),
  pageRoute('events-catagories', 'EventsCatagoriesPageModule'),
  pageRoute('catagory-listing/:id', 'CatagoryListingPageModule'),
  pageRoute('event-details/:id', 'EventDetailsPageModule'),
  pageRoute('media-details/:id', 'MediaDetailsPageModule'),
  pageRoute('media', 'MediaPageModule'),
  pageRoute('media-listing/:id', 'MediaListingPageModule'),
  pageRoute('prayer-time', 'RamadanPrayerTimePageModule'),
  pageRoute('karsa-reciter/:id', 'KarsaReciterPageModule'),
  pageRoute('reciter-category', 'ReciterCatagoriesPageModule'),
  pageRoute('reciter-list/:id', 'ReciterListPageModule'),
];
