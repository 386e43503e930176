import { Routes } from '@angular/router';
import { page } from '../pages';

/** The Ramadan companion. */
export const RamadanAppModule: Routes = [
  { path: '', redirectTo: 'landing-page', pathMatch: 'full' },
  page('landing-page', 'LandingPagePageModule'),
  page('about-ramdan-app', 'AboutRamdanAppPageModule'),
  page('events-calendar', 'EventsCalendarPageModule'),
  page('events-catagories', 'EventsCatagoriesPageModule'),
  page('catagory-listing/:id', 'CatagoryListingPageModule'),
  page('event-details/:id', 'EventDetailsPageModule'),
  page('media-details/:id', 'MediaDetailsPageModule'),
  page('media', 'MediaPageModule'),
  page('media-listing/:id', 'MediaListingPageModule'),
  page('prayer-time', 'RamadanPrayerTimePageModule'),
  page('karsa-reciter/:id', 'KarsaReciterPageModule'),
  page('reciter-category', 'ReciterCatagoriesPageModule'),
  page('reciter-list/:id', 'ReciterListPageModule'),
];
