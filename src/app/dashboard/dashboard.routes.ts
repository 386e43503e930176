import { Routes } from '@angular/router';
import { page } from '../pages';

/** The dashboard's lists and its contact form outside the tab shell. */
export const DashboardPageModule: Routes = [
  page('services', 'ServicesPageModule'),
  page('case-management-form', 'CaseManagementFormPageModule'),
  page('tickets', 'TicketsPageModule'),
];
