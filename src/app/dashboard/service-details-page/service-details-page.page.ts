/*
 * Shows the services of one group in tabs and leads to the form of the selected one. The route
 * parameters determine what two independent loaders fetch: the services themselves, and the groups
 * of the audience, which supply only the title. The selected tab is an index into `data`, the
 * possibly shortened list, and both the selected service and the form's URL follow from it. Each
 * time the page opens, it returns to the first tab.
 */
import { afterRenderEffect, Component, computed, ElementRef, inject, signal, viewChild } from '@angular/core';
import { ActivatedRoute, Routes } from '@angular/router';
import {
  IonButton,
  IonContent,
  IonHeader,
  IonIcon,
  IonLabel,
  IonSegment,
  IonSegmentButton,
  IonSegmentContent,
  IonSegmentView,
} from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { RequestsClient } from '../../api/requests';
import { SubRequestsClient, SubRequestsRecord } from '../../api/sub-requests';
import { HeaderWithBackarrowComponent } from '../../common/chrome/header-with-backarrow.component';
import { CommonService } from '../../common/common.service';
import { PageFocus } from '../../common/navigation/page-focus';
import { DataPage } from '../../common/page/data-page';
import { ActiveSlideDirective } from '../../common/page/active-slide.directive';
import { LoadedDirective } from '../../common/page/loaded.directive';
import { HtmlTextDirective } from '../../common/page/outside-text.directive';
import { getAudienceTitle } from '../shared/audience-title';

/** Sections of a service description. The sections of each inner array share a card. */
const SECTIONS = [
  [
    { title: 'servicePurpose', text: 'purposeOfTheRequest', icon: 'purpose' },
    { title: 'serviceProcedures', text: 'proceduresToObtainTheRequest', icon: 'procedures' },
    { title: 'serviceTime', text: 'timeNeededToObtainTheService', icon: 'time' },
    { title: 'serviceExedutingAgency', text: 'executingParty', icon: 'people' },
  ],
  [
    { title: 'serviceBenefitingGroup', text: 'groupsBenefitingFromTheRequest', icon: 'beneficiaries' },
    { title: 'serviceRequiredFormsAndDocuments', text: 'formsAndDocumentsNeeded', icon: 'documents' },
    { title: 'serviceLangauges', text: 'languageAvailableToProvideTheRequest', icon: 'languages' },
    { title: 'serviceFees', text: 'feesOfTheRequest', icon: 'fees' },
    { title: 'serviceChannels', text: 'channelsToObtainTheRequest', icon: 'channels' },
    { title: 'servicePartners', text: 'partnersInProvidingTheRequest', icon: 'partners' },
  ],
] as const;

/** Page that describes the government services in a group. Users can apply for these services here. */
@Component({
  selector: 'app-service-details-page',
  imports: [
    HeaderWithBackarrowComponent,
    IonButton,
    IonContent,
    IonHeader,
    IonIcon,
    IonLabel,
    IonSegment,
    IonSegmentButton,
    IonSegmentContent,
    IonSegmentView,
    ActiveSlideDirective,
    LoadedDirective,
    HtmlTextDirective,
    TranslatePipe,
  ],
  templateUrl: './service-details-page.page.html',
  styleUrl: './service-details-page.page.css',
})
export class ServiceDetailsPagePage extends DataPage {
  private readonly requests = inject(RequestsClient);
  private readonly subRequests = inject(SubRequestsClient);
  private readonly commonService = inject(CommonService);
  /**
   * A snapshot, read once: the fields below keep these values for as long as this page instance
   * exists. They must stay below this line, because fields are initialised in order.
   */
  private readonly params = inject(ActivatedRoute).snapshot.params;

  readonly idRequestTarget: string = this.params['idRequestTarget'];
  readonly idRequest: string = this.params['idRequest'];
  readonly serviceName: string = this.params['serviceName'];
  readonly sections = SECTIONS;
  readonly audience = getAudienceTitle(this.translate, this.idRequestTarget);

  readonly services = this.createLoader(() => this.subRequests.getRequests(this.idRequest));
  /**
   * Returns the groups of the whole audience. `pageTitle` picks the group of this page from them.
   */
  readonly requestDetails = this.createLoader(() => this.requests.getRequests(this.idRequestTarget));

  /**
   * Whether to show only the fourth service. This applies to individuals in the service group for charitable events.
   */
  private readonly showsOnlyFourthService = this.idRequestTarget === '1' && this.idRequest === '17';
  /**
   * `slice(3, 4)` keeps only the item at index 3. Six services give a list with one, and three
   * services give an empty list instead of an error. The list is also empty before the services
   * have loaded.
   */
  readonly data = computed(() => {
    const services = this.services.value() ?? [];
    return this.showsOnlyFourthService ? services.slice(3, 4) : services;
  });
  /**
   * Name of the service group, or of its audience if the group has no name. Empty until the name has loaded or failed to
   * load.
   */
  readonly pageTitle = computed(() => {
    // Without this check, the title would first show the audience and then change to the name of
    // the group.
    if (this.requestDetails.isPending()) return '';
    // The route parameter is text and `itemId` is a number, so '17' must become 17 before the
    // comparison.
    const serviceGroup = this.requestDetails.value()?.find(({ itemId }) => itemId === Number(this.idRequest));
    // `||` also replaces an empty name. After a failed load without a value, no group is found and
    // the audience is the title.
    return serviceGroup?.name || this.translate.instant(this.audience);
  });
  /** Index of the selected service. */
  readonly segment = signal(0);
  /**
   * Uses `data`, not `services`, so that index 0 is the fourth service when only that one is
   * shown. Undefined while the list is empty.
   */
  readonly selectedService = computed(() => this.data().at(this.segment()));
  /**
   * `read: ElementRef` gives the DOM element, which `scrollTo` needs. It is undefined while the
   * tabs are not rendered.
   */
  private readonly tabs = viewChild<string, ElementRef<HTMLElement>>('tabs', { read: ElementRef });

  constructor() {
    super();
    const pageFocus = inject(PageFocus);
    // Runs after rendering, so the page already contains the new title when the document title is
    // updated. It runs again when the title changes, and skips the empty title during loading.
    afterRenderEffect(() => {
      if (this.pageTitle()) pageFocus.updateDocumentTitle();
    });
  }

  override ionViewWillEnter() {
    // Ionic can keep a page alive while another one covers it, so an earlier selection could still
    // be set here.
    this.segment.set(0);
    // With an `ion-segment-view`, Ionic does not scroll to the selected tab.
    this.tabs()?.nativeElement.scrollTo({ left: 0 });
    super.ionViewWillEnter();
  }

  protected loadPageData() {
    // Both requests start without waiting for each other, so the services can appear before the
    // title or after it.
    this.services.load();
    this.requestDetails.load();
  }

  /**
   * Accepts all services, except in the group that shows only one: there, the id must be 50. This
   * checks the id, while `data` selects by position.
   */
  showService({ itemId }: SubRequestsRecord) {
    return !this.showsOnlyFourthService || itemId === 50;
  }

  /** Opens the form of the selected service. */
  onApplyClick() {
    // Falls back to the name from the route if the service has no `itemUrl` or none is selected.
    // Audience 1, group 17 and the form name `abc` give `/services/forms/1/17/abc`.
    const formName = this.selectedService()?.itemUrl || this.serviceName;
    this.commonService.openNextPage(`/services/forms/${this.idRequestTarget}/${this.idRequest}/${formName}`);
  }
}

export const ServiceDetailsPagePageModule: Routes = [{ path: '', component: ServiceDetailsPagePage }];
