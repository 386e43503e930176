import { Routes } from '@angular/router';
import { pageRoute } from '../pages';

/** Routes of the information pages, such as the list of mosques and the Friday sermons. */
export const InformativeServicesModule: Routes = [
  pageRoute(
    'list-quraan-memorization-circles-males-females-at-tolvane-project',
    'ListQuraanMemorizationCirclesMalesFemalesAtTolvaneProjectPageModule',
  ),
  pageRoute('friday-sermon', 'FridaySermonPageModule'),
  pageRoute('friday-sermon/details/:id', 'FridaySermonDetailsPageModule'),
  pageRoute('department-electronic-publication', 'DepartmentElectronicPublicationPageModule'),
  pageRoute('department-electronic-publication/details/:id', 'DepartmentDetailsPageModule'),
  pageRoute('memorization-centers-charitable-institutions', 'MemorizationCentersCharitableInstitutionsPageModule'),
  pageRoute('memorization-centers-charitable-institutions/details/:id', 'CenterDetailsPageModule'),
  pageRoute('charity-associations', 'CharityAssociationsPageModule'),
  pageRoute('charity-associations/details/:id', 'AssociationDetailsPageModule'),
  pageRoute('list-of-mosques-and-search-mosque', 'ListOfMosquesAndSearchMosquePageModule'),
  pageRoute('list-of-mosques-and-search-mosque/details/:id', 'MosqueDetailsPageModule'),
  pageRoute('fatwa-archive', 'FatwaArchivePageModule'),
  pageRoute('fatwa-archive/details/:id', 'FatwaDetailsPageModule'),
  pageRoute('prayer-time', 'PrayerTimePageModule'),
];
