import { Routes } from '@angular/router';
import { page } from '../pages';

/** The department's directories and publications: lists and their detail pages. */
export const InformativeServicesModule: Routes = [
  page(
    'list-quraan-memorization-circles-males-females-at-tolvane-project',
    'ListQuraanMemorizationCirclesMalesFemalesAtTolvaneProjectPageModule',
  ),
  page('friday-sermon', 'FridaySermonPageModule'),
  page('friday-sermon/details/:id', 'FridaySermonDetailsPageModule'),
  page('department-electronic-publication', 'DepartmentElectronicPublicationPageModule'),
  page('department-electronic-publication/details/:id', 'DepartmentDetailsPageModule'),
  page('memorization-centers-charitable-institutions', 'MemorizationCentersCharitableInstitutionsPageModule'),
  page('memorization-centers-charitable-institutions/details/:id', 'CenterDetailsPageModule'),
  page('charity-associations', 'CharityAssociationsPageModule'),
  page('charity-associations/details/:id', 'AssociationDetailsPageModule'),
  page('list-of-mosques-and-search-mosque', 'ListOfMosquesAndSearchMosquePageModule'),
  page('list-of-mosques-and-search-mosque/details/:id', 'MosqueDetailsPageModule'),
  page('fatwa-archive', 'FatwaArchivePageModule'),
  page('fatwa-archive/details/:id', 'FatwaDetailsPageModule'),
  page('prayer-time', 'PrayerTimePageModule'),
];
