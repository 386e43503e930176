import { Routes } from '@angular/router';
import { pageRoute } from '../pages';

/** Routes below "/dashboard". These pages have no tab bar. */
export const DashboardPageModule: Routes = [
  pageRoute('services', 'ServicesPageModule'),
  pageRoute('case-management-form', 'CaseManagementFormPageModule'),
  pageRoute('tickets', 'TicketsPageModule'),
];
