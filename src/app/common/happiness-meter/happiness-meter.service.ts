import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { defer, filter, firstValueFrom, forkJoin, map, Observable, of, timeout } from 'rxjs';
import { HappinessMeterClient, HappinessMeterEntry } from '../../api/happiness-meter';
import { AuthService } from '../auth/auth.service';
import { CommonService } from '../common.service';
import { CLOSED_BY_APP, DialogService } from '../dialog/dialog.service';
import { AppLocationStrategy } from '../navigation/app-location-strategy';
import { UnsavedForms } from '../navigation/unsaved-forms';
import { HistoryService } from '../navigation/history.service';
import { ModalService } from '../page/modal.service';
import { SurveyData } from './survey-url';

export interface HappinessMeterTarget {
  /** The service's Arabic title and its survey code; a survey of the app as a whole has neither. */
  name?: string;
  code?: string;
  /** The translated question that follows the survey. */
  description?: string;
  isGlobal?: boolean;
  /** Somebody has pressed for the survey itself: he waits for it, and no question follows. */
  hideConfirmationPopup?: boolean;
  /** No other request can follow this one. */
  isLast?: boolean;
}

/** After so long nobody expects a survey any more. */
const SURVEY_TIMEOUT = 5000;

const SUBMIT = 'forms.notifications.submit';

interface Survey {
  data: SurveyData;
  /** The lazy-loaded module of the survey component. */
  chunk: typeof import('./happiness-meter.component');
}

/** Opens the department's satisfaction survey, after a request or for the app as a whole. */
@Injectable({ providedIn: 'root' })
export class HappinessMeterService {
  private readonly client = inject(HappinessMeterClient);
  private readonly auth = inject(AuthService);
  private readonly commonService = inject(CommonService);
  private readonly history = inject(HistoryService);
  private readonly location = inject(AppLocationStrategy);
  private readonly unsavedForms = inject(UnsavedForms);
  private readonly dialogs = inject(DialogService);
  private readonly modals = inject(ModalService);
  private readonly translate = inject(TranslateService);

  async openHappinessMeter(target: HappinessMeterTarget, isResubmission: boolean) {
    const { hideConfirmationPopup: isUserAction, isLast } = target;
    const { visibleEntry } = this.location;
    const survey = await this.loadSurvey(target, isUserAction);
    const hasUserMovedOn = this.location.visibleEntry !== visibleEntry || this.unsavedForms.isFormVisible;
    if (hasUserMovedOn && !isUserAction) return;

    if (survey) await this.showSurvey(survey);
    if (survey && isResubmission) {
      await this.dialogs.showMessage(`${SUBMIT}.successMessageTitle`, `${SUBMIT}.resubmitSuccessMessage`);
    }
    const canSubmitAnother = !isResubmission && !isLast;
    if (!canSubmitAnother) this.history.returnTo('/dashboard');
    else if (survey && !isUserAction) await this.askForAnotherRequest(target);
  }

  /** What the survey needs. Without a line there is none. Only who has pressed for it waits under the overlay. */
  private loadSurvey(target: HappinessMeterTarget, isUserAction?: boolean): Promise<Survey | undefined> {
    const appSurvey: SurveyData = { Type: 'application', Source: 'Portal', isGlobal: true };
    const data = target.isGlobal ? of(appSurvey) : this.registerTransaction(target);
    const chunk = defer(() => import('./happiness-meter.component'));
    const survey = forkJoin({ data, chunk });
    if (isUserAction) return this.commonService.send(survey);
    return firstValueFrom(survey.pipe(timeout(SURVEY_TIMEOUT))).catch(() => undefined);
  }

  /** Records the transaction with the back office; without a number there is no survey. */
  private registerTransaction(target: HappinessMeterTarget): Observable<SurveyData> {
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

  private async showSurvey({ data, chunk }: Survey) {
    const name = this.translate.instant('header.happinessMeter.label');
    const { visibleEntry } = this.location;
    const { role } = await this.modals.open(chunk.HappinessMeterComponent, name, {
      componentProps: { data },
      cssClass: 'velmo-survey',
      closeEvent: 'onDidDismiss',
    });
    const hasNavigated = this.location.visibleEntry !== visibleEntry;
    // A promise that never resolves, so that no dialog follows the survey on another page.
    if (role === CLOSED_BY_APP || hasNavigated) await new Promise(() => undefined);
  }

  private async askForAnotherRequest(target: HappinessMeterTarget) {
    const result = await this.dialogs.open({
      title: this.translate.instant(`${SUBMIT}.successMessageTitle`),
      message: target.description ?? this.translate.instant(`${SUBMIT}.submiteAnotherForm`),
      confirm: true,
      closesOnNavigation: true,
    });
    if (result !== 'onConfirm') this.history.returnTo('/dashboard');
  }
}
