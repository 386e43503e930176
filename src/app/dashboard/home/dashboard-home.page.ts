import { Component, computed, inject, signal } from '@angular/core';
import { RouterLink, Routes } from '@angular/router';
import {
  IonButton,
  IonContent,
  IonHeader,
  IonLabel,
  IonRouterLink,
  IonSegment,
  IonSegmentButton,
  IonSegmentContent,
  IonSegmentView,
} from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { defer, Observable, of, switchMap } from 'rxjs';
import { AuthClient, ContactInfo } from '../../api/auth';
import { AuthService } from '../../common/auth/auth.service';
import { HeaderWithBackarrowComponent } from '../../common/chrome/header-with-backarrow.component';
import { DataPage } from '../../common/page/data-page';
import { ActiveSlideDirective } from '../../common/page/active-slide.directive';
import { LoadedDirective } from '../../common/page/loaded.directive';
import { getFullName } from '../../eservices/request-form/applicant';
import { DashboardSourceRedirectGuard } from './dashboard-source-redirect.guard';
import { ChartServicesComponent } from './views/chart-services.component';
import { ChartViewComponent } from './views/chart-view.component';
import { ContactsViewComponent } from './views/contacts-view.component';
import { GenericInfoViewComponent } from './views/generic-info-view.component';
import { ServicesViewComponent } from './views/services-view.component';
import { TicketViewComponent } from './views/ticket-view.component';

const TICKETS_TAB = 1;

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
    IonSegmentContent,
    IonSegmentView,
    ActiveSlideDirective,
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
  private readonly auth = inject(AuthService);
  private readonly client = inject(AuthClient);

  readonly contactInfo = this.createLoader(() => this.client.getAccountOrContactInfo());
  /** Members of the signed-in organisation, or `null` for an individual. */
  readonly contactArray = this.createLoader(() => this.loadOrganisationMembers());
  readonly submittedServices = this.createLoader(() => this.client.getProvidedServices(1, 5));
  readonly submittedCaseMangmentServices = this.createLoader(() => this.client.getProvidedCases(1, 5));
  readonly vdata = this.createLoader(() => this.client.getProvidedServicesdashboard());
  /** Number of the user's tickets in each status. */
  readonly ticketCounts = this.createLoader(() => this.client.getProvidedServicesdashboardForCase());

  readonly name = computed(() => {
    const account = this.contactInfo.value();
    const person = account?.organization ? account.loggedInUser : account?.contact;
    return person ? getFullName(person) : '';
  });
  /** Index of the visible tab: 0 for service requests, 1 for tickets. */
  readonly segment = signal(0);

  constructor() {
    super();
    this.ticketCounts.load();
  }

  protected loadPageData() {
    this.contactInfo.load();
    this.contactArray.load();
    this.submittedServices.load();
    if (this.segment() === TICKETS_TAB) this.submittedCaseMangmentServices.load();
    this.vdata.load();
  }

  private loadOrganisationMembers(): Observable<ContactInfo[] | null> {
    return defer(() => this.auth.waitForAccount()).pipe(
      switchMap((account) => {
        const isIndividual = !!account && !account.organization;
        return isIndividual ? of(null) : this.client.getDashboardContactsDetailsInfo();
      }),
    );
  }

  protected override onLanguageChange() {
    super.onLanguageChange();
    this.ticketCounts.load();
  }

  segmentChanged(tabIndex: number) {
    // Ionic also emits events for the current tab while the user swipes.
    if (tabIndex === this.segment()) return;
    this.segment.set(tabIndex);
    if (tabIndex === TICKETS_TAB) this.submittedCaseMangmentServices.load();
  }
}

export const HomePageModule: Routes = [
  { path: '', component: DashboardHomePage, canActivate: [DashboardSourceRedirectGuard] },
];
