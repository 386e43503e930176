import { Routes } from '@angular/router';
import { pageRoute } from '../pages';

/** Routes of the dashboard pages outside the tab layout. */
export const DashboardPageModule: Routes = [
  pageRoute('services', 'ServicesPageModule'),
  pageRoute('case-management-form', 'CaseManagementFormPageModule'),
  pageRoute('tickets', 'TicketsPageModule'),
];
