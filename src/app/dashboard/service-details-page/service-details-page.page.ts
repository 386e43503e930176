import { Component, computed, inject, signal } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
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
import { first } from 'rxjs';
import { RequestsClient } from '../../api/requests';
import { SubRequestsClient, SubRequestsRecord } from '../../api/sub-requests';
import { HeaderWithBackarrowComponent } from '../../common/chrome/header-with-backarrow.component';
import { CommonService } from '../../common/common.service';
import { DataPage } from '../../common/page/data-page';
import { KeptSlideDirective } from '../../common/page/kept-slide.directive';
import { LoadedDirective } from '../../common/page/loaded.directive';
import { OutsideTextDirective } from '../../common/page/outside-text.directive';
import { audienceTitle } from '../shared/audience-title';

/** What the department says about each service, in the two blocks in which it is read. */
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

/** The services of one group: what each is for, what it takes, and the way to its form. */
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
    KeptSlideDirective,
    LoadedDirective,
    OutsideTextDirective,
    TranslatePipe,
  ],
  templateUrl: './service-details-page.page.html',
  styleUrl: './service-details-page.page.css',
})
export class ServiceDetailsPagePage extends DataPage {
  private readonly requests = inject(RequestsClient);
  private readonly subRequests = inject(SubRequestsClient);
  private readonly commonService = inject(CommonService);
  private readonly params = inject(ActivatedRoute).snapshot.params;

  readonly idRequestTarget: string = this.params['idRequestTarget'];
  readonly idRequest: string = this.params['idRequest'];
  readonly serviceName: string = this.params['serviceName'];
  readonly sections = SECTIONS;
  readonly audience = audienceTitle(this.translate, this.idRequestTarget);

  readonly services = this.loads(() => this.subRequests.getRequests(this.idRequest));
  private readonly loading = toObservable(this.services.loading);
  readonly requestDetails = this.loads(() => this.requests.getRequests(this.idRequestTarget));

  /** Of the charitable events, individuals are shown the fourth service alone. */
  private readonly onlyFourth = this.idRequestTarget === '1' && this.idRequest === '17';
  readonly data = computed(() => {
    const services = this.services.answer() ?? [];
    return this.onlyFourth ? services.slice(3, 4) : services;
  });
  readonly pageTitle = computed(
    () => this.requestDetails.answer()?.find(({ itemId }) => itemId === Number(this.idRequest))?.name ?? '',
  );
  /** The position of the service that is shown and applied for. */
  readonly segment = signal(0);

  override ionViewWillEnter() {
    this.segment.set(0);
    super.ionViewWillEnter();
  }

  protected load() {
    this.services.ask();
    this.requestDetails.ask();
  }

  showService({ itemId }: SubRequestsRecord) {
    return !this.onlyFourth || itemId === 50;
  }

  /** The services tell which form it is. Whoever presses before they are there is led on when they come. */
  onApplyClick() {
    return this.press(async () => {
      const { services } = this;
      if (!services.answer()) {
        if (services.failed()) services.ask();
        await this.ask(this.commonService.covered(this.loading.pipe(first(() => !services.loading()))));
        if (services.failed()) return;
      }
      this.apply();
    });
  }

  private apply() {
    const form = this.data()[this.segment()]?.itemUrl || this.serviceName;
    this.commonService.openNextPage(`/services/forms/${this.idRequestTarget}/${this.idRequest}/${form}`);
  }
}

export const ServiceDetailsPagePageModule: Routes = [{ path: '', component: ServiceDetailsPagePage }];
