import { computed, Directive, inject, input, OnDestroy, OnInit } from '@angular/core';
import {
  RequestForIssuingTentPermitClient,
  RequestForIssuingTentPermitRequestDetail,
} from '../../../api/request-for-issuing-tent-permit';
import { CreateResult, UpdateResult } from '../../../api/shared';
import { Drafts } from '../../../common/navigation/drafts';
import { CertificationAttachmentComponent } from '../../../forms/certification-attachment.component';
import { getOptionValue } from '../../../forms/option-lists.service';
import { Model } from '../../../forms/form-definition';
import { RequestConfig } from '../../request-form/request-config';
import { RequestFormBlockComponent } from '../../request-form/request-form-block.component';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';

export type MealsPermit = RequestForIssuingTentPermitRequestDetail;

/** Code of a permit type in the back office. Null until the user selects a type. */
export type PermitTypeCode = string | number | null;

/** Value of `actionNeeded` in a new request. Other services use this code for modifications. */
const NEW_PERMIT = '4';

/** Template that the pages for tent permits and for meals distribution permits share. */
export const mealsPermitTemplate = `
  @if (isEmbedded()) {
    <app-request-form-block [page]="this" />
  } @else {
    <app-request-form [page]="this"><app-certification-attachment [attachment]="issuedDocuments()" /></app-request-form>
  }
`;
export const mealsPermitImports = [CertificationAttachmentComponent, RequestFormBlockComponent, RequestFormComponent];

/** Base class of the pages for tent permits and for meals distribution permits. */
@Directive()
export abstract class MealsPermitPage extends RequestPage<MealsPermit> implements OnInit, OnDestroy {
  private readonly permitClient = inject(RequestForIssuingTentPermitClient);
  private readonly drafts = inject(Drafts);

  /** Part of the config that is the same for tent permits and meals distribution permits. */
  protected readonly sharedConfig = {
    service: 'FastingBreakingTent',
    entityName: 'qz_requestforissuingtentpermit',
    isBooking: true,
    client: {
      getRequest: (number, numberType) => this.permitClient.getRequest(number, numberType),
      createOrModifyOrRenewRequest: (body) => this.permitClient.create(body),
      reviewRequest: (number, body) => this.permitClient.review(number, body),
    },
    termsAndConditions: { audience: '6', group: '17', card: '50' },
    accountMapping: {
      applicantName: 'person.fullName',
      mobileNumber: 'person.mobileNumber',
      idNumber: 'person.idNumber',
      customerEmail: 'person.ownEmailAddress',
      address: 'organization.addressInUae',
      date: 'today',
    },
    actionNeeded: { new: NEW_PERMIT },
  } satisfies Partial<RequestConfig<MealsPermit>>;

  /** The permit type that the user has selected above this form. Undefined if the form is a page of its own. */
  readonly requestTypes = input<PermitTypeCode>();
  protected readonly isEmbedded = computed(() => this.requestTypes() !== undefined);

  ngOnInit() {
    if (this.isEmbedded()) this.ionViewWillEnter();
  }

  ngOnDestroy() {
    if (this.isEmbedded()) this.ionViewWillLeave();
  }

  protected override getFormlyFormState() {
    return { ...super.getFormlyFormState(), hideAddressField: !this.auth.contact.value?.organization };
  }

  /** Returns the files of the issued permit as form values, because a correction submits them again. */
  protected override getFormValuesFromStoredRequest(permit: MealsPermit): Model {
    return { permitdocument: this.getStoredFiles(permit, 'permitdocument') };
  }

  /** Shows the success message. Also discards the input for the other permit type on the same page. */
  protected override showSubmitSuccess(result: CreateResult | UpdateResult) {
    for (const form of this.drafts.findUnsavedForms(this.trackedForm.url)) form.markAsSaved();
    return super.showSubmitSuccess(result);
  }

  protected override adaptRequestBodyToApi(requestBody: Model): Model {
    return { ...requestBody, requestTypes: this.requestTypes() ?? getOptionValue(requestBody['requestTypes']) };
  }
}
