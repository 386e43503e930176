import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { AccountOrContactInfo } from '../../../api/auth';
import { GeneralRequestClient, GeneralRequestRequestDetail } from '../../../api/general-request';
import { nationalities, optionSet } from '../../../forms/choice-lists.service';
import {
  aboveFiles,
  Definition,
  email,
  files,
  inPreview,
  letters,
  longText,
  mobile,
  picker,
  pickList,
  row,
  rule,
  text,
  whenSignedIn,
} from '../../../forms/definition';
import { applicantOf } from '../../request-form/applicant';
import { RequestDeclaration } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';

/** Whatever the account does not tell of the applicant, he fills in himself. */
const definition = (): Definition => [
  row(
    [
      text('fullName', 'forms.labels.fullName', { autocomplete: 'name', disabled: whenSignedIn }),
      pickList('nationality', 'forms.labels.nationality', {
        from: nationalities,
        search: true,
        disabled: whenSignedIn,
      }),
      mobile('mobileNumber', 'forms.labels.mobileNumber', { autocomplete: 'tel', disabled: whenSignedIn }),
      picker('gender', 'forms.labels.gender', { from: optionSet('Gender', 'contact'), disabled: whenSignedIn }),
      email('email', 'forms.labels.email', { autocomplete: 'email', disabled: whenSignedIn }),
      text('address', 'forms.labels.address', {
        required: false,
        autocomplete: 'street-address',
        disabled: ({ known }) => 'address' in known,
      }),
      longText('requestDescription', 'forms.labels.requestDescription', letters),
    ],
    { disabled: inPreview },
  ),
  row([
    rule(),
    ...aboveFiles('forms.labels.attachments'),
    files('addattachment', 'forms.labels.addAttachment', {
      required: false,
      disabled: inPreview,
      types: ['doc', 'docx', 'xls', 'xlsx', 'pdf', 'png', 'jpg', 'jpeg'],
    }),
  ]),
];

/** Anybody may ask the department for what no other service offers. */
@Component({
  selector: 'app-new-general-request',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewGeneralRequestPage extends RequestPage<GeneralRequestRequestDetail> {
  override readonly request: RequestDeclaration<GeneralRequestRequestDetail> = {
    entityName: 'qz_generalrequest',
    client: inject(GeneralRequestClient),
    titles: { new: 'forms.headers.generalRequest', preview: 'forms.headers.generalRequest' },
    hidesComment: true,
    account: {
      fullName: 'person.fullName',
      email: 'emailAddress',
      mobileNumber: 'person.mobileNumber',
      gender: 'person.gender.value',
      nationality: 'person.nationality',
      address: 'person.address',
    },
    definitions: { new: definition },
  };

  /** A stored request names its own applicant. */
  protected override prefill(account: AccountOrContactInfo) {
    return this.stored() || !applicantOf(account) ? {} : super.prefill(account);
  }
}

export const NewGeneralRequestPageModule: Routes = [{ path: '', component: NewGeneralRequestPage }];
