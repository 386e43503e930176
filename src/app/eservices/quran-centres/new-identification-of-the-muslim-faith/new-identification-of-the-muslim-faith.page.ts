import { Component, inject, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Routes } from '@angular/router';
import { finalize, from } from 'rxjs';
import {
  IntroduceIslamicCultureClient,
  IntroduceIslamicCultureRequestDetail,
} from '../../../api/introduce-islamic-culture';
import { nationalities, optionSet } from '../../../forms/option-lists.service';
import {
  dropdown,
  FieldOptions,
  FormDefinition,
  isPreview,
  longText,
  mobile,
  Model,
  mustContainLetter,
  picker,
  row,
  text,
  visibleWhenSelected,
} from '../../../forms/form-definition';
import { formatCompactTime } from '../../../forms/dates';
import { RequestConfig } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { isForSignedInUser } from '../person.definition';
import { CaptchaComponent } from './captcha.component';

const OTHER_LANGUAGE = 266990002;
const OTHER_REGION = 266990001;

const lettersOnly: FieldOptions = { validators: ['enterAtLeastOneLetter', 'enterLettersOnly'] };

const definition = (): FormDefinition => [
  row(
    [
      text('date', 'forms.labels.date', { disabled: true }),
      text('fullName', 'dashboard.profile.labels.name', {
        validators: ['enterLettersOnly'],
        autocomplete: 'name',
        disabled: isForSignedInUser,
      }),
      dropdown('nationality', 'forms.labels.nationality', {
        from: nationalities,
        search: true,
        disabled: isForSignedInUser,
      }),
      mobile('mobileNumber', 'forms.labels.mobileNumber', { autocomplete: 'tel', disabled: isForSignedInUser }),
      picker('language', 'forms.labels.language', { from: optionSet('Language') }),
      text('otherLanguages', 'forms.labels.otherLanguages', {
        ...lettersOnly,
        ...visibleWhenSelected('language', OTHER_LANGUAGE),
      }),
      text('place', 'forms.labels.place', { ...lettersOnly, required: false }),
      picker('region', 'forms.labels.region', { from: optionSet('Region') }),
      text('otherRegion', 'forms.labels.otherRegion', {
        ...lettersOnly,
        ...visibleWhenSelected('region', OTHER_REGION),
      }),
      longText('aboutTheRequest', 'forms.labels.aboutTheRequest', mustContainLetter),
    ],
    { disabled: isPreview },
  ),
];

/** Page to request information about Islam and its culture. Visitors can use it without signing in. */
@Component({
  selector: 'app-new-identification-of-the-muslim-faith',
  imports: [CaptchaComponent, RequestFormComponent],
  template: `
    <app-request-form [page]="this">
      @if (!isAuthenticated()) {
        <app-human-check
          [submitted]="showsMissingFields()"
          (solved)="onCaptchaResponse($event)"
          (expired)="onCaptchaExpriry()"
        />
      }
    </app-request-form>
  `,
})
export class NewIdentificationOfTheMuslimFaithPage extends RequestPage<IntroduceIslamicCultureRequestDetail> {
  private readonly client = inject(IntroduceIslamicCultureClient);

  override readonly config: RequestConfig<IntroduceIslamicCultureRequestDetail> = {
    service: 'NewIdentificationOfTheMuslimFaith',
    entityName: 'qz_requestdefinitionofislamicculture',
    client: {
      getRequest: (number, numberType) => this.client.getRequest(number, numberType),
      createOrModifyOrRenewRequest: (body) => this.client.createOrModifyOrRenewRenewRequest(body),
    },
    termsAndConditions: { audience: '1', group: '7', card: '0' },
    hasDisclaimer: true,
    titles: {
      new: 'forms.headers.identificationOfTheMuslimFaithNew',
      preview: 'forms.headers.identificationOfTheMuslimFaith',
    },
    accountMapping: {
      email: 'contact.emailAddress',
      fullName: 'contact.fullName',
      gender: 'contact.gender.value',
      mobileNumber: 'contact.mobileNumber',
      nationality: 'contact.nationality',
    },
    definitions: { new: definition },
  };

  protected readonly isAuthenticated = toSignal(this.auth.isAuth, { requireSync: true });
  private readonly captcha = viewChild(CaptchaComponent);
  /** Solution of the captcha, which visitors submit with the request. Empty until the captcha is solved. */
  private captchaResponse = '';

  get verifyCaptcha() {
    return !!this.captchaResponse;
  }

  onCaptchaResponse({ response = '' }: { response?: string }) {
    this.captchaResponse = response;
  }

  onCaptchaExpriry() {
    this.captchaResponse = '';
  }

  /** Makes the personal data editable if the account does not contain it. */
  protected override getFormlyFormState() {
    return { ...super.getFormlyFormState(), forOther: !this.auth.contact.value?.contact };
  }

  protected override getDefaultFormValues() {
    return { time: formatCompactTime() };
  }

  protected override getFormValuesFromStoredRequest({ otherLanguage }: IntroduceIslamicCultureRequestDetail) {
    return { otherLanguages: otherLanguage };
  }

  /** Waits for the captcha. Prevents the submit if a visitor has not solved it. */
  protected override async confirmSubmit() {
    const captcha = this.captcha();
    // Only visitors who are not signed in see a captcha.
    if (!captcha) return this.isAuthenticated();
    await this.firstValueUntilLeave(from(captcha.waitForCaptchaResult()));
    const isSolved = this.verifyCaptcha;
    if (!isSolved) captcha.focusCheckbox();
    return isSolved;
  }

  protected override adaptRequestBodyToApi(requestBody: Model) {
    return this.isAuthenticated() ? requestBody : { ...requestBody, humanCheck: this.captchaResponse };
  }

  protected override submitRequestBody(requestBody: Model) {
    return super.submitRequestBody(requestBody).pipe(finalize(() => this.captcha()?.resetCaptcha('open')));
  }

  protected override openHappinessMeter() {
    if (this.isAuthenticated()) super.openHappinessMeter();
  }
}

export const NewIdentificationOfTheMuslimFaithPageModule: Routes = [
  { path: '', component: NewIdentificationOfTheMuslimFaithPage },
];
