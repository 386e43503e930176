import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { Router, RouterLink, Routes } from '@angular/router';
import {
  IonButton,
  IonContent,
  IonHeader,
  IonLabel,
  IonRouterLink,
  IonSegment,
  IonSegmentButton,
} from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { tap } from 'rxjs';
import { AccountOrContactInfo, AuthClient } from '../../api/auth';
import { HeaderWithBackarrowComponent } from '../../common/chrome/header-with-backarrow.component';
import { isReplacement } from '../../common/navigation/page-history';
import { DataPage } from '../../common/page/data-page';
import { LoadedDirective } from '../../common/page/loaded.directive';
import { getFullName } from '../../eservices/request-form/applicant';
import { DashboardSourceRedirectGuard } from './dashboard-source-redirect.guard';
import { ChartServicesComponent } from './views/chart-services.component';
import { ChartViewComponent } from './views/chart-view.component';
import { ContactsViewComponent } from './views/contacts-view.component';
import { GenericInfoViewComponent } from './views/generic-info-view.component';
import { ServicesViewComponent } from './views/services-view.component';
import { TicketViewComponent } from './views/ticket-view.component';

/** Dashboard of the signed-in user, with their requests, tickets and account details. */
@Component({
  selector: 'app-home',
  imports: [
    ChartServicesComponent,
    ChartViewComponent,
    ContactsViewComponent,
    GenericInfoViewComponent,
    HeaderWithBackarrowComponent,
    IonButton,
    IonContent,
    IonHeader,
    IonLabel,
    IonRouterLink,
    IonSegment,
    IonSegmentButton,
    LoadedDirective,
    RouterLink,
    ServicesViewComponent,
    TicketViewComponent,
    TranslatePipe,
  ],
  templateUrl: './dashboard-home.page.html',
  styleUrl: './dashboard-home.page.css',
})
export class DashboardHomePage extends DataPage {
  private readonly client = inject(AuthClient);
  private readonly router = inject(Router);
  private readonly content = viewChild.required(IonContent);

  readonly contactInfo = this.createLoader(() =>
    this.client.getAccountOrContactInfo().pipe(tap((account) => this.loadMembers(account))),
  );
  /** Members of the signed-in organisation. */
  readonly contactArray = this.createLoader(() => this.client.getDashboardContactsDetailsInfo());
  readonly submittedServices = this.createLoader(() => this.client.getProvidedServices(1, 5));
  readonly submittedCaseMangmentServices = this.createLoader(() => this.client.getProvidedCases(1, 5));
  /** Number of the user's requests in each status. */
  readonly vdata = this.createLoader(() => this.client.getProvidedServicesdashboard());
  /** Number of the user's tickets in each status. */
  readonly ticketCounts = this.createLoader(() => this.client.getProvidedServicesdashboardForCase());

  readonly name = computed(() => {
    const account = this.contactInfo.value();
    const person = account?.organization ? account.loggedInUser : account?.contact;
    return person ? getFullName(person) : '';
  });
  protected readonly REQUESTS_TAB = 0;
  protected readonly TICKETS_TAB = 1;
  readonly segment = signal(this.REQUESTS_TAB);

  override ionViewWillEnter() {
    super.ionViewWillEnter();
    // After a submit, the dashboard replaces the form. The new request is its first entry.
    const navigation = this.router.lastSuccessfulNavigation();
    const isOpenedAfterSubmit = !!navigation && isReplacement(navigation);
    if (isOpenedAfterSubmit) this.content().scrollToTop();
  }

  protected loadPageData() {
    this.submittedServices.load();
    // Otherwise, the tickets load when the user opens their tab.
    const isTicketsTabOpen = this.segment() === this.TICKETS_TAB;
    if (isTicketsTabOpen) this.submittedCaseMangmentServices.load();
    // `vdata` contains the number of requests in each status. The charts show it and the same numbers for tickets.
    this.vdata.load();
    this.ticketCounts.load();
    this.contactInfo.load();
  }

  /** Loads the members of an organisation. Other accounts have no members. */
  private loadMembers(account: AccountOrContactInfo | null) {
    if (account?.organization) this.contactArray.load();
  }

  segmentChanged(tabIndex: number) {
    this.segment.set(tabIndex);
    if (tabIndex === this.TICKETS_TAB) this.submittedCaseMangmentServices.load();
  }
}

export const HomePageModule: Routes = [
  { path: '', component: DashboardHomePage, canActivate: [DashboardSourceRedirectGuard] },
];
