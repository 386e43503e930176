import { computed, Directive, inject, input, OnDestroy, OnInit } from '@angular/core';
import {
  RequestForIssuingTentPermitClient,
  RequestForIssuingTentPermitRequestDetail,
} from '../../../api/request-for-issuing-tent-permit';
import { CertificationAttachmentComponent } from '../../../forms/certification-attachment.component';
import { valueOf } from '../../../forms/choice-lists.service';
import { Definition, Model } from '../../../forms/definition';
import { RequestDeclaration, sent } from '../../request-form/request-declaration';
import { RequestFormBlockComponent } from '../../request-form/request-form-block.component';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';

type Permit = RequestForIssuingTentPermitRequestDetail;

/** In what the two permits differ. */
interface Differences {
  title: string;
  definition: () => Definition;
}

/** What both pages show: the bare form inside another page, else a page with the permit that was issued. */
export const permitForm = `
  @if (isInside()) {
    <app-request-form-block [page]="this" />
  } @else {
    <app-request-form [page]="this"><app-certification-attachment [attachment]="issued()" /></app-request-form>
  }
`;
export const permitFormParts = [CertificationAttachmentComponent, RequestFormBlockComponent, RequestFormComponent];

/**
 * A permit to feed people. New requests are written inside the page that asks for their type; sent ones open on a page
 * of their own.
 */
@Directive()
export abstract class MealsPermitPage extends RequestPage<Permit> implements OnInit, OnDestroy {
  private readonly permits = inject(RequestForIssuingTentPermitClient);

  /** The type that was chosen on the page around the form. */
  readonly requestTypes = input<string | number>();
  protected readonly isInside = computed(() => this.requestTypes() !== undefined);

  ngOnInit() {
    if (this.isInside()) this.ionViewWillEnter();
  }

  ngOnDestroy() {
    if (this.isInside()) this.ionViewWillLeave();
  }

  protected declare({ title, definition }: Differences): RequestDeclaration<Permit> {
    return {
      service: 'FastingBreakingTent',
      entityName: 'qz_requestforissuingtentpermit',
      books: true,
      client: {
        getRequest: (number, kind) => this.permits.getRequest(number, kind),
        createOrModifyOrRenewRequest: (body) => this.permits.create(body),
        reviewRequest: (number, body) => this.permits.review(number, body),
      },
      termsAndConditions: { audience: '6', group: '17', card: '50' },
      titles: { new: title, ...sent(title) },
      account: {
        applicantName: 'person.fullName',
        mobileNumber: 'person.mobileNumber',
        idNumber: 'person.idNumber',
        customerEmail: 'person.ownEmailAddress',
        address: 'organization.addressInUae',
        date: 'today',
      },
      definitions: { new: definition },
      actionNeeded: { new: '4' },
    };
  }

  protected override stateOf() {
    return { ...super.stateOf(), hideAddressField: !this.auth.contact.value?.organization };
  }

  /** A correction also names the permit that was issued. */
  protected override fromStored(permit: Permit): Model {
    return { permitdocument: this.filesOf(permit, 'permitdocument') };
  }

  protected override shape(body: Model): Model {
    return { ...body, requestTypes: this.requestTypes() ?? valueOf(body['requestTypes']) };
  }
}
