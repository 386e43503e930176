import { inject, Injectable, Type } from '@angular/core';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { defer, filter, firstValueFrom, forkJoin, map, Observable, of, timeout } from 'rxjs';
import { HappinessMeterClient, HappinessMeterEntry } from '../../api/happiness-meter';
import { AuthService } from '../auth/auth.service';
import { CommonService } from '../common.service';
import { DialogService } from '../dialog/dialog.service';
import { Drafts } from '../navigation/drafts';
import { ModalService } from '../page/modal.service';
import { SurveyData } from './survey-url';

export interface HappinessMeterTarget {
  /** Arabic title of the service that the user rates. Undefined if they rate the whole app. */
  name?: string;
  /** Code that identifies the service in the survey. */
  code?: string;
  /** Translated question whether the user wants to submit another request. Appears after the survey. */
  description?: string;
  isGlobal?: boolean;
  /** Whether the user has opened the survey from the menu. The app then asks no question after the survey. */
  hideConfirmationPopup?: boolean;
  /** Whether the account may not submit another request. */
  isLast?: boolean;
}

/** Milliseconds after which the app skips a survey that is still loading. */
const SURVEY_TIMEOUT = 5000;

const SUBMIT = 'forms.notifications.submit';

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
  private readonly drafts = inject(Drafts);
  private readonly dialogs = inject(DialogService);
  private readonly modals = inject(ModalService);
  private readonly translate = inject(TranslateService);

  /**
   * Opens the satisfaction survey, either from the menu or after a submitted request. `isResubmission` is true if the
   * user has corrected an earlier request.
   */
  async openHappinessMeter(target: HappinessMeterTarget, isResubmission: boolean) {
    const isOpenedFromMenu = target.hideConfirmationPopup;
    if (!isOpenedFromMenu) return this.openSurveyAfterRequest(target, isResubmission);
    const survey = await this.commonService.send(this.loadSurvey(target));
    if (survey) await this.showSurvey(survey);
  }

  /**
   * Shows the survey about a submitted request. Then opens the dashboard, unless the user wants to submit another request
   * or has already opened another page.
   */
  private async openSurveyAfterRequest(target: HappinessMeterTarget, isResubmission: boolean) {
    const { url } = this.router;
    const hasLeftPage = () => this.router.url !== url;
    const survey = await this.loadSurveyInTime(target);
    const hasStartedNextRequest = !!this.drafts.findUnsavedForm(url);
    if (hasLeftPage() || hasStartedNextRequest) return;

    // If the user can submit another request, the page already shows an empty form for it.
    let staysOnPage = !isResubmission && !target.isLast;
    if (survey) {
      await this.showSurvey(survey);
      // The survey also closes when the user opens another page, or when their session ends.
      if (hasLeftPage()) return;
      if (isResubmission) await this.showResubmissionMessage();
      if (staysOnPage) staysOnPage = await this.askForAnotherRequest(target);
    }
    if (!staysOnPage && !hasLeftPage()) this.commonService.replacePage('/dashboard');
  }

  private showResubmissionMessage() {
    return this.dialogs.showMessage(`${SUBMIT}.successMessageTitle`, `${SUBMIT}.resubmitSuccessMessage`);
  }

  /** Asks whether the user wants to submit another request. */
  private async askForAnotherRequest({ description }: HappinessMeterTarget): Promise<boolean> {
    const result = await this.dialogs.open({
      title: this.translate.instant(`${SUBMIT}.successMessageTitle`),
      message: description ?? this.translate.instant(`${SUBMIT}.submiteAnotherForm`),
      confirm: true,
    });
    return result === 'onConfirm';
  }

  /** Loads the survey. Returns undefined if it fails to load or takes too long, because nobody has asked for it. */
  private loadSurveyInTime(target: HappinessMeterTarget): Promise<Survey | undefined> {
    return firstValueFrom(this.loadSurvey(target).pipe(timeout(SURVEY_TIMEOUT))).catch(() => undefined);
  }

  private loadSurvey(target: HappinessMeterTarget): Observable<Survey> {
    const appSurvey: SurveyData = { Type: 'application', Source: 'Portal', isGlobal: true };
    const data = target.isGlobal ? of(appSurvey) : this.createSurveyEntry(target);
    const component = defer(async () => (await import('./happiness-meter.component')).HappinessMeterComponent);
    return forkJoin({ data, component });
  }

  /**
   * Creates the survey entry of a submitted request. Emits nothing if the back office returns no number for this entry.
   */
  private createSurveyEntry(target: HappinessMeterTarget): Observable<SurveyData> {
    const account = this.auth.contact.value;
    const mobileNumber = account?.organization
      ? account.organization.authorMobileNumber
      : account?.contact?.mobileNumber;
    const surveyEntry = new HappinessMeterEntry({ serviceDescription: target.name, serviceCode: target.code });
    return this.surveyClient.createOrModifyOrRenewRequest(surveyEntry).pipe(
      filter((response) => !!response?.requestNumber),
      map((response) => ({
        Type: 'transaction',
        Email: account?.emailAddress,
        Username: account?.emailAddress,
        Mobile: mobileNumber,
        ServiceCode: target.code,
        TransactionId: response!.requestNumber,
        Source: 'Portal',
        isGlobal: false,
      })),
    );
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
