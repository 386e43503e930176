import { Component, computed, ElementRef, inject, signal } from '@angular/core';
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
import { defer, of, switchMap } from 'rxjs';
import { AuthClient } from '../../api/auth';
import { AuthService } from '../../common/auth/auth.service';
import { HeaderWithBackarrowComponent } from '../../common/chrome/header-with-backarrow.component';
import { DialogService } from '../../common/dialog/dialog.service';
import { ReadingPlaces } from '../../common/navigation/reading-places';
import { DataPage } from '../../common/page/data-page';
import { KeptSlideDirective } from '../../common/page/kept-slide.directive';
import { LoadedDirective } from '../../common/page/loaded.directive';
import { fullName } from '../../eservices/request-form/applicant';
import { SentRequests } from '../../eservices/request-form/sent-requests';
import { DashboardSourceRedirectGuard } from './dashboard-source-redirect.guard';
import { ChartServicesComponent } from './views/chart-services.component';
import { ChartViewComponent } from './views/chart-view.component';
import { ContactsViewComponent } from './views/contacts-view.component';
import { GenericInfoViewComponent } from './views/generic-info-view.component';
import { ServicesViewComponent } from './views/services-view.component';
import { TicketViewComponent } from './views/ticket-view.component';

const TICKETS = 1;

/** The signed-in person's own page: what became of the requests, and what the department knows about the account. */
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
    KeptSlideDirective,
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
  private readonly dialogs = inject(DialogService);
  private readonly sent = inject(SentRequests);
  private readonly places = inject(ReadingPlaces);
  private readonly element: Element = inject(ElementRef).nativeElement;
  /** How many requests had been sent at the last visit. */
  private seen = 0;
  private readonly reportFailure = () => void this.dialogs.error();

  readonly contactInfo = this.loads(() => this.client.getAccountOrContactInfo());
  /** Only an organisation has members. */
  readonly contactArray = this.loads(
    () =>
      defer(() => this.auth.settledContact()).pipe(
        switchMap((account) =>
          account && !account.organization ? of(null) : this.client.getDashboardContactsDetailsInfo(),
        ),
      ),
    this.reportFailure,
  );
  readonly submittedServices = this.loads(() => this.client.getProvidedServices(1, 5), this.reportFailure);
  readonly submittedCaseMangmentServices = this.loads(() => this.client.getProvidedCases(1, 5), this.reportFailure);
  readonly vdata = this.loads(() => this.client.getProvidedServicesdashboard());
  /** They stay as they are when the page is returned to. */
  readonly ticketCounts = this.loads(() => this.client.getProvidedServicesdashboardForCase());

  readonly name = computed(() => {
    const account = this.contactInfo.answer();
    const person = account?.organization ? account.loggedInUser : account?.contact;
    return person ? fullName(person) : '';
  });
  /** The list on show: requests or tickets. */
  readonly segment = signal(0);

  constructor() {
    super();
    this.ticketCounts.ask();
  }

  override ionViewWillEnter() {
    // the newest one stands at the top
    if (this.seen !== this.sent.count) this.places.forget(this.element);
    this.seen = this.sent.count;
    super.ionViewWillEnter();
  }

  protected load() {
    this.contactInfo.ask();
    this.contactArray.ask();
    this.submittedServices.ask();
    if (this.segment() === TICKETS) this.submittedCaseMangmentServices.ask();
    this.vdata.ask();
  }

  /** Whoever comes back wants to know what became of the requests. */
  protected override refresh() {
    super.refresh(true);
  }

  protected override changeLanguage() {
    super.changeLanguage();
    this.ticketCounts.ask();
  }

  segmentChanged(segment: number) {
    // a slide reports itself while it moves, too
    if (segment === this.segment()) return;
    this.segment.set(segment);
    if (segment === TICKETS) this.submittedCaseMangmentServices.ask();
  }
}

export const HomePageModule: Routes = [
  { path: '', component: DashboardHomePage, canActivate: [DashboardSourceRedirectGuard] },
];
