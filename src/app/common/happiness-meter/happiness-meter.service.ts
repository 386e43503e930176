import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { defer, filter, firstValueFrom, forkJoin, map, Observable, of, timeout } from 'rxjs';
import { HappinessMeterClient, HappinessMeterEntry } from '../../api/happiness-meter';
import { AuthService } from '../auth/auth.service';
import { CommonService } from '../common.service';
import { DialogService } from '../dialog/dialog.service';
import { Drafts } from '../navigation/drafts';
import { CLOSED_BY_APP, ModalService } from '../page/modal.service';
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
  /** Lazy-loaded JavaScript module that exports the survey component. */
  chunk: typeof import('./happiness-meter.component');
}

/** Opens the satisfaction survey, either for a submitted request or for the whole app. */
@Injectable({ providedIn: 'root' })
export class HappinessMeterService {
  private readonly client = inject(HappinessMeterClient);
  private readonly auth = inject(AuthService);
  private readonly commonService = inject(CommonService);
  private readonly router = inject(Router);
  private readonly drafts = inject(Drafts);
  private readonly dialogs = inject(DialogService);
  private readonly modals = inject(ModalService);
  private readonly translate = inject(TranslateService);

  /**
   * Opens the satisfaction survey. After a submitted request, then asks whether the user wants to submit another
   * request.
   */
  async openHappinessMeter(target: HappinessMeterTarget, isResubmission: boolean) {
    const { hideConfirmationPopup: isUserAction, isLast } = target;
    const { url } = this.router;
    const survey = await this.loadSurvey(target, isUserAction);
    const hasUserMovedOn = this.router.url !== url || !!this.drafts.findUnsavedForm(url);
    if (hasUserMovedOn && !isUserAction) return;

    if (survey) await this.showSurvey(survey);
    if (survey && isResubmission)
      await this.dialogs.showMessage(`${SUBMIT}.successMessageTitle`, `${SUBMIT}.resubmitSuccessMessage`);

    const canSubmitAnotherRequest = !isResubmission && !isLast;
    if (!canSubmitAnotherRequest) {
      this.commonService.replacePage('/dashboard');
      return;
    }
    const isAfterRequest = !isUserAction;
    if (survey && isAfterRequest) await this.askToSubmitAnotherRequest(target);
  }

  /** Loads the satisfaction survey. Returns undefined if the survey fails to load or takes too long. */
  private loadSurvey(target: HappinessMeterTarget, isUserAction?: boolean): Promise<Survey | undefined> {
    const appSurvey: SurveyData = { Type: 'application', Source: 'Portal', isGlobal: true };
    const data = target.isGlobal ? of(appSurvey) : this.registerRequestForSurvey(target);
    const chunk = defer(() => import('./happiness-meter.component'));
    const survey = forkJoin({ data, chunk });
    if (isUserAction) return this.commonService.send(survey);
    return firstValueFrom(survey.pipe(timeout(SURVEY_TIMEOUT))).catch(() => undefined);
  }

  /** Registers a submitted request in the back office, so that the user can rate it in the survey. */
  private registerRequestForSurvey(target: HappinessMeterTarget): Observable<SurveyData> {
    const account = this.auth.contact.value;
    const mobileNumber = account?.organization
      ? account.organization.authorMobileNumber
      : account?.contact?.mobileNumber;
    const entry = new HappinessMeterEntry({ serviceDescription: target.name, serviceCode: target.code });
    return this.client.createOrModifyOrRenewRequest(entry).pipe(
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

  /** Opens the survey and waits until the user closes it. */
  private async showSurvey({ data, chunk }: Survey) {
    const name = this.translate.instant('header.happinessMeter.label');
    const { url } = this.router;
    const { role } = await this.modals.open(chunk.HappinessMeterComponent, name, {
      componentProps: { data },
      cssClass: 'velmo-survey',
    });
    const hasNavigated = this.router.url !== url;
    // Never resolves if another page has opened, so that the caller does not continue.
    if (role === CLOSED_BY_APP || hasNavigated) await new Promise(() => undefined);
  }

  private async askToSubmitAnotherRequest(target: HappinessMeterTarget) {
    const result = await this.dialogs.open({
      title: this.translate.instant(`${SUBMIT}.successMessageTitle`),
      message: target.description ?? this.translate.instant(`${SUBMIT}.submiteAnotherForm`),
      confirm: true,
      closesOnNavigation: true,
    });
    if (result !== 'onConfirm') this.commonService.replacePage('/dashboard');
  }
}
