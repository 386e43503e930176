import { Routes } from '@angular/router';
import { pageRoute } from '../pages';

/** The dashboard's lists and its contact form outside the tab shell. */
export const DashboardPageModule: Routes = [
  pageRoute('services', 'ServicesPageModule'),
  pageRoute('case-management-form', 'CaseManagementFormPageModule'),
  pageRoute('tickets', 'TicketsPageModule'),
];
