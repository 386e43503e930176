/*
 * Provides the general request form, with its fields, its configuration and its prefill rule in
 * one place. The first row holds personal data and the description, the second an optional
 * attachment. For a signed-in user the personal fields are locked, so their content has to come
 * from the account or from a stored request. Visitors fill in the same fields themselves.
 */
import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { AccountOrContactInfo } from '../../../api/auth';
import { GeneralRequestClient, GeneralRequestRequestDetail } from '../../../api/general-request';
import { nationalities, optionSet } from '../../../forms/option-lists.service';
import {
  attachmentsHeader,
  divider,
  dropdown,
  email,
  files,
  FormDefinition,
  isPreview,
  isSignedIn,
  longText,
  mobile,
  mustContainLetter,
  picker,
  row,
  showsAccountValue,
  text,
} from '../../../forms/form-definition';
import { getApplicant } from '../../request-form/applicant';
import { RequestConfig } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';

/** Creates the form. Personal data from the account is read-only. */
const definition = (): FormDefinition => [
  row(
    [
      text('fullName', 'forms.labels.fullName', { autocomplete: 'name', disabled: isSignedIn }),
      dropdown('nationality', 'forms.labels.nationality', {
        from: nationalities,
        search: true,
        disabled: isSignedIn,
      }),
      mobile('mobileNumber', 'forms.labels.mobileNumber', { autocomplete: 'tel', disabled: isSignedIn }),
      picker('gender', 'forms.labels.gender', { from: optionSet('Gender', 'contact'), disabled: isSignedIn }),
      email('email', 'forms.labels.email', { autocomplete: 'email', disabled: isSignedIn }),
      text('address', 'forms.labels.address', {
        required: false,
        autocomplete: 'street-address',
        disabled: showsAccountValue('address'),
      }),
      longText('requestDescription', 'forms.labels.requestDescription', mustContainLetter),
    ],
    { disabled: isPreview },
  ),
  row([
    divider(),
    ...attachmentsHeader('forms.labels.attachments'),
    files('addattachment', 'forms.labels.addAttachment', {
      required: false,
      disabled: isPreview,
      types: ['doc', 'docx', 'xls', 'xlsx', 'pdf', 'png', 'jpg', 'jpeg'],
    }),
  ]),
];

/** Page for requests that no other service covers. Visitors can use it without signing in. */
@Component({
  selector: 'app-new-general-request',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewGeneralRequestPage extends RequestPage<GeneralRequestRequestDetail> {
  /**
   * Sets no service name, so RequestConfig must keep that property optional. Each key of
   * accountMapping matches a field name in the definition above, and a renamed field needs the
   * same change here. The address is mapped too, but its field is locked by showsAccountValue
   * instead of isSignedIn, and it may stay empty.
   */
  override readonly config: RequestConfig<GeneralRequestRequestDetail> = {
    entityName: 'qz_generalrequest',
    client: inject(GeneralRequestClient),
    titles: { new: 'forms.headers.generalRequest', preview: 'forms.headers.generalRequest' },
    accountMapping: {
      fullName: 'person.fullName',
      email: 'emailAddress',
      mobileNumber: 'person.mobileNumber',
      gender: 'person.gender.value',
      nationality: 'person.nationality',
      address: 'person.address',
    },
    definitions: { new: definition },
  };

  /** Returns the account data that prefills a new request. */
  protected override getFormValuesFromAccount(account: AccountOrContactInfo) {
    // A stored request takes precedence, so account data does not replace what it holds. An
    // account without an applicant also gives an empty object, which adds no values. Only when
    // there is no stored request and an applicant exists does the base class read the
    // accountMapping.
    return this.storedRequest() || !getApplicant(account) ? {} : super.getFormValuesFromAccount(account);
  }
}

/**
 * A plain route array despite its name. The empty path shows the page at the address where a
 * parent route mounts the array.
 */
export const NewGeneralRequestPageModule: Routes = [{ path: '', component: NewGeneralRequestPage }];
