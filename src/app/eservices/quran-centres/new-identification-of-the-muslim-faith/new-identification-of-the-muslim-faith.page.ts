/*
 * Shows the form for requesting information about Islam and submits it, with a proof of work for
 * visitors. `definition` describes the fields, `config` connects them with the API client and the
 * account data, and the inherited request page runs the form. When a signed-in user submits, the
 * body goes straight to the base class. For a visitor, `solveCaptcha` must emit a solution first,
 * which then travels in the body as `humanCheck`.
 */
import { HttpClient } from '@angular/common/http';
import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { finalize, Observable, switchMap, tap } from 'rxjs';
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
import { solveCaptcha } from './captcha';

/**
 * Value in the option set 'Language' on which the field `otherLanguages` depends. It must match
 * the value that the option set delivers, otherwise the field no longer follows the selection.
 */
const OTHER_LANGUAGE = 266990002;
/**
 * Counts only within the option set 'Region'. Other option sets can use the same number for
 * something else.
 */
const OTHER_REGION = 266990001;

/**
 * The fields below spread this first, so an option that follows it, such as `required: false`,
 * wins if both set the same key.
 */
const lettersOnly: FieldOptions = { validators: ['enterAtLeastOneLetter', 'enterLettersOnly'] };

/**
 * A function, so that each call builds new field objects instead of sharing them between forms.
 */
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
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewIdentificationOfTheMuslimFaithPage extends RequestPage<IntroduceIslamicCultureRequestDetail> {
  private readonly client = inject(IntroduceIslamicCultureClient);
  private readonly http = inject(HttpClient);

  override readonly config: RequestConfig<IntroduceIslamicCultureRequestDetail> = {
    service: 'NewIdentificationOfTheMuslimFaith',
    entityName: 'qz_requestdefinitionofislamicculture',
    client: {
      // The client's second method has another name than the one `config` expects, so this object
      // maps the names instead of passing the client itself. The arrow functions keep the methods
      // bound to the client.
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

  /** Whether the browser has a solved captcha that the page has not submitted yet. */
  verifyCaptcha = false;

  onCaptchaResponse({ response }: { response?: string }) {
    // An empty or missing response counts as unsolved.
    this.verifyCaptcha = !!response;
  }

  /** The API accepts each solution only once. */
  onCaptchaExpriry() {
    this.verifyCaptcha = false;
  }

  /** Makes the personal data editable if the account does not contain it. */
  protected override getFormlyFormState() {
    // `forOther` comes after the spread, so it overrides a value of the base class. A missing
    // contact makes it true.
    return { ...super.getFormlyFormState(), forOther: !this.auth.contact.value?.contact };
  }

  protected override getDefaultFormValues() {
    // No field in `definition` has the key `time`, so the user neither sees nor edits this value.
    return { time: formatCompactTime() };
  }

  protected override getFormValuesFromStoredRequest({ otherLanguage }: IntroduceIslamicCultureRequestDetail) {
    // The API calls this value `otherLanguage`, but the form field has the key `otherLanguages`.
    // Without this mapping, the field of a stored request would miss its text.
    return { otherLanguages: otherLanguage };
  }

  /** Submits the request. For a visitor, the browser solves a captcha first and adds the solution to the request. */
  protected override submitRequestBody(requestBody: Model) {
    if (this.auth.isAuth.value) return super.submitRequestBody(requestBody);
    // The base class gets the body only after the captcha has emitted. If loading or solving
    // fails, the error skips `switchMap` and nothing is submitted. The copy leaves the caller's
    // `requestBody` unchanged.
    return this.solveCaptcha().pipe(switchMap((humanCheck) => super.submitRequestBody({ ...requestBody, humanCheck })));
  }

  /** Emits the solution of a new captcha. `verifyCaptcha` is true only until the submit with this solution starts. */
  private solveCaptcha(): Observable<string> {
    // The order of events matters: `tap` sets the flag, the solution passes on and starts the
    // submit, and then the captcha completes and `finalize` clears the flag. `finalize` also runs
    // after an error or when the subscriber cancels, so the flag never outlasts the attempt. Each
    // submit calls this method again and thus gets a new challenge.
    return solveCaptcha(this.http).pipe(
      tap((response) => this.onCaptchaResponse({ response })),
      finalize(() => this.onCaptchaExpriry()),
    );
  }

  /** Shows the survey only to signed-in users. Visitors can submit another request at once. */
  protected override async openHappinessMeter() {
    return this.auth.isAuth.value ? super.openHappinessMeter() : true;
  }
}

/**
 * An array of routes, not an Angular module, despite its name. The empty path shows the page
 * directly at the URL where these routes are mounted.
 */
export const NewIdentificationOfTheMuslimFaithPageModule: Routes = [
  { path: '', component: NewIdentificationOfTheMuslimFaithPage },
];
