import { inject, Injectable, Type } from '@angular/core';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { defer, filter, forkJoin, map, Observable, of, timeout } from 'rxjs';
import { HappinessMeterClient, HappinessMeterEntry } from '../../api/happiness-meter';
import { AuthService } from '../auth/auth.service';
import { CommonService } from '../common.service';
import { DialogService } from '../dialog/dialog.service';
import { ModalService } from '../page/modal.service';
import { SurveyData } from './survey-url';

/** What the satisfaction survey is about, and what the app asks after it. */
export interface HappinessMeterTarget {
  /** Arabic title of the service that the user rates. */
  name?: string;
  /** Code that identifies the service in the survey. */
  code?: string;
  /** Whether the user rates the whole app instead of a service. */
  isGlobal?: boolean;
  /** Whether the app does not ask after the survey whether the user wants to submit another request. */
  hideConfirmationPopup?: boolean;
  /** Translated text that replaces the usual question after the survey. */
  description?: string;
}

/** Milliseconds after which the app skips a survey that is still loading. */
const SURVEY_TIMEOUT = 5000;

const SUBMIT_MESSAGES = 'forms.notifications.submit';

/** Whether the user wants to submit another request. "notAsked" if the app has not asked them. */
export type AnotherRequestAnswer = 'yes' | 'no' | 'notAsked';

interface Survey {
  data: SurveyData;
  /** The survey component, which is lazy-loaded. */
  component: Type<unknown>;
}

/** Opens the satisfaction survey, either for a submitted request or for the whole app. */
@Injectable({ providedIn: 'root' })
export class HappinessMeterService {
  private readonly surveyClient = inject(HappinessMeterClient);
  private readonly auth = inject(AuthService);
  private readonly commonService = inject(CommonService);
  private readonly router = inject(Router);
  private readonly dialogs = inject(DialogService);
  private readonly modals = inject(ModalService);
  private readonly translate = inject(TranslateService);

  /**
   * Shows the satisfaction survey. Then asks whether the user wants to submit another request, and returns their answer.
   * Shows nothing if the survey fails to load.
   */
  async openHappinessMeter(target: HappinessMeterTarget): Promise<AnotherRequestAnswer> {
    const surveyedPageUrl = this.router.url;
    const survey = await this.commonService.send(this.loadSurvey(target));
    if (!survey) return 'notAsked';
    await this.showSurvey(survey);
    // The survey also closes when the user opens another page, or when their session ends.
    const hasLeftPage = this.router.url !== surveyedPageUrl;
    if (hasLeftPage || target.hideConfirmationPopup) return 'notAsked';
    // A few services replace the usual question "Do you want to submit another request?" by their own.
    const { description: question } = target;
    return this.askForAnotherRequest(question);
  }

  /** Asks whether the user wants to submit another request. `question` replaces the usual text of the dialog. */
  private async askForAnotherRequest(question?: string): Promise<'yes' | 'no'> {
    const result = await this.dialogs.open({
      title: this.translate.instant(`${SUBMIT_MESSAGES}.successMessageTitle`),
      message: question ?? this.translate.instant(`${SUBMIT_MESSAGES}.submiteAnotherForm`),
      confirm: true,
    });
    return result === 'onConfirm' ? 'yes' : 'no';
  }

  private loadSurvey(target: HappinessMeterTarget): Observable<Survey> {
    const appSurvey: SurveyData = { Type: 'application', Source: 'Portal', isGlobal: true };
    const data = target.isGlobal ? of(appSurvey) : this.createRequestSurvey(target);
    const component = defer(async () => (await import('./happiness-meter.component')).HappinessMeterComponent);
    return forkJoin({ data, component }).pipe(timeout(SURVEY_TIMEOUT));
  }

  /**
   * Creates a survey about a submitted request in the back office. Emits the data with which the survey website opens this
   * survey, or nothing if the back office has not returned the number of the survey.
   */
  private createRequestSurvey({ name, code }: HappinessMeterTarget): Observable<SurveyData> {
    const newSurvey = new HappinessMeterEntry({ serviceDescription: name, serviceCode: code });
    const emailAddress = this.auth.contact.value?.emailAddress;
    return this.surveyClient.createOrModifyOrRenewRequest(newSurvey).pipe(
      filter((response) => !!response?.requestNumber),
      map((response) => ({
        Type: 'transaction',
        Email: emailAddress,
        Username: emailAddress,
        Mobile: this.getMobileNumber(),
        ServiceCode: code,
        TransactionId: response!.requestNumber,
        Source: 'Portal',
        isGlobal: false,
      })),
    );
  }

  /** Returns the mobile number of the user. For an organisation, this is the number of its contact person. */
  private getMobileNumber(): string | undefined {
    const { organization, contact } = this.auth.contact.value ?? {};
    return organization ? organization.authorMobileNumber : contact?.mobileNumber;
  }

  /** Opens the survey and waits until it closes. */
  private async showSurvey({ data, component }: Survey) {
    const name = this.translate.instant('header.happinessMeter.label');
    await this.modals.open(component, name, {
      componentProps: { data },
      cssClass: 'velmo-survey',
    });
  }
}
