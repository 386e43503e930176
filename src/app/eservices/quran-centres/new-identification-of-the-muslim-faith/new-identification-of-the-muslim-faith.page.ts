import { Component, inject, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Routes } from '@angular/router';
import { finalize, from } from 'rxjs';
import {
  IntroduceIslamicCultureClient,
  IntroduceIslamicCultureRequestDetail,
} from '../../../api/introduce-islamic-culture';
import { nationalities, optionSet } from '../../../forms/choice-lists.service';
import {
  Definition,
  FieldOptions,
  inPreview,
  letters,
  longText,
  mobile,
  Model,
  picker,
  pickList,
  row,
  text,
  when,
} from '../../../forms/definition';
import { nowText } from '../../../forms/dates';
import { RequestDeclaration } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { byAccount } from '../person.definition';
import { HumanCheckComponent } from './human-check.component';

const OTHER_LANGUAGE = 266990002;
const OTHER_REGION = 266990001;

const words: FieldOptions = { validators: ['enterAtLeastOneLetter', 'enterLettersOnly'] };

const definition = (): Definition => [
  row(
    [
      text('date', 'forms.labels.date', { disabled: true }),
      text('fullName', 'dashboard.profile.labels.name', {
        validators: ['enterLettersOnly'],
        autocomplete: 'name',
        disabled: byAccount,
      }),
      pickList('nationality', 'forms.labels.nationality', { from: nationalities, search: true, disabled: byAccount }),
      mobile('mobileNumber', 'forms.labels.mobileNumber', { autocomplete: 'tel', disabled: byAccount }),
      picker('language', 'forms.labels.language', { from: optionSet('Language') }),
      text('otherLanguages', 'forms.labels.otherLanguages', { ...words, ...when('language', OTHER_LANGUAGE) }),
      text('place', 'forms.labels.place', { ...words, required: false }),
      picker('region', 'forms.labels.region', { from: optionSet('Region') }),
      text('otherRegion', 'forms.labels.otherRegion', { ...words, ...when('region', OTHER_REGION) }),
      longText('aboutTheRequest', 'forms.labels.aboutTheRequest', letters),
    ],
    { disabled: inPreview },
  ),
];

/** Somebody would like to get to know Islam and its culture. */
@Component({
  selector: 'app-new-identification-of-the-muslim-faith',
  imports: [HumanCheckComponent, RequestFormComponent],
  template: `
    <app-request-form [page]="this">
      @if (!isAuthenticated()) {
        <app-human-check [missed]="submitted()" (answered)="onCaptchaResponse($event)" (expired)="onCaptchaExpriry()" />
      }
    </app-request-form>
  `,
})
export class NewIdentificationOfTheMuslimFaithPage extends RequestPage<IntroduceIslamicCultureRequestDetail> {
  private readonly client = inject(IntroduceIslamicCultureClient);

  override readonly request: RequestDeclaration<IntroduceIslamicCultureRequestDetail> = {
    service: 'NewIdentificationOfTheMuslimFaith',
    entityName: 'qz_requestdefinitionofislamicculture',
    client: {
      getRequest: (number, kind) => this.client.getRequest(number, kind),
      createOrModifyOrRenewRequest: (body) => this.client.createOrModifyOrRenewRenewRequest(body),
    },
    termsAndConditions: { audience: '1', group: '7', card: '0' },
    disclaims: true,
    titles: {
      new: 'forms.headers.identificationOfTheMuslimFaithNew',
      preview: 'forms.headers.identificationOfTheMuslimFaith',
    },
    account: {
      email: 'contact.emailAddress',
      fullName: 'contact.fullName',
      gender: 'contact.gender.value',
      mobileNumber: 'contact.mobileNumber',
      nationality: 'contact.nationality',
    },
    definitions: { new: definition },
  };

  protected readonly isAuthenticated = toSignal(this.auth.isAuth, { requireSync: true });
  private readonly humanCheck = viewChild(HumanCheckComponent);
  /** By what a visitor has shown that he is no machine. */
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

  /** Whoever has no personal account says himself who he is. */
  protected override stateOf() {
    return { ...super.stateOf(), forOther: !this.auth.contact.value?.contact };
  }

  protected override firstValues() {
    return { time: nowText() };
  }

  protected override fromStored({ otherLanguage }: IntroduceIslamicCultureRequestDetail) {
    return { otherLanguages: otherLanguage };
  }

  protected override async confirm() {
    const check = this.humanCheck();
    if (!check) return this.isAuthenticated();
    await this.ask(from(check.settle()));
    if (!this.verifyCaptcha) check.focus();
    return this.verifyCaptcha;
  }

  protected override shape(body: Model) {
    return this.isAuthenticated() ? body : { ...body, humanCheck: this.captchaResponse };
  }

  protected override send(body: Model) {
    return super.send(body).pipe(finalize(() => this.humanCheck()?.end('open')));
  }

  protected override openHappinessMeter() {
    if (this.isAuthenticated()) super.openHappinessMeter();
  }
}

export const NewIdentificationOfTheMuslimFaithPageModule: Routes = [
  { path: '', component: NewIdentificationOfTheMuslimFaithPage },
];
