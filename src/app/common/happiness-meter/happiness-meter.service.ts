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
   * Opens the satisfaction survey, either from the menu or after a submitted request. `isResubmission` means that the
   * user has corrected an earlier request.
   */
  async openHappinessMeter(target: HappinessMeterTarget, isResubmission: boolean) {
    const isOpenedFromMenu = target.hideConfirmationPopup;
    if (isOpenedFromMenu) await this.openSurveyFromMenu(target);
    else await this.openSurveyAfterRequest(target, isResubmission);
  }

  private async openSurveyFromMenu(target: HappinessMeterTarget) {
    const survey = await this.commonService.send(this.loadSurvey(target));
    if (survey) await this.showSurvey(survey);
  }

  /** Opens the survey. Then offers another request, or opens the dashboard if the user cannot submit another one. */
  private async openSurveyAfterRequest(target: HappinessMeterTarget, isResubmission: boolean) {
    const result = await this.askForRating(target);
    if (result === 'user has moved on') return;
    const hasSeenSurvey = result === 'survey closed';
    if (isResubmission) {
      if (hasSeenSurvey) await this.showResubmissionMessage();
      this.openDashboard();
    } else if (target.isLast) {
      this.openDashboard();
    } else if (hasSeenSurvey) {
      await this.offerAnotherRequest(target);
    }
  }

  /** Opens the survey unless it loads slowly, or the user already does something else. */
  private async askForRating(
    target: HappinessMeterTarget,
  ): Promise<'survey closed' | 'no survey' | 'user has moved on'> {
    const { url } = this.router;
    const survey = await firstValueFrom(this.loadSurvey(target).pipe(timeout(SURVEY_TIMEOUT))).catch(() => undefined);
    const hasOpenedOtherPage = this.router.url !== url;
    const hasStartedNextRequest = !!this.drafts.findUnsavedForm(url);
    if (hasOpenedOtherPage || hasStartedNextRequest) return 'user has moved on';
    if (!survey) return 'no survey';
    const isClosedByUser = await this.showSurvey(survey);
    return isClosedByUser ? 'survey closed' : 'user has moved on';
  }

  private loadSurvey(target: HappinessMeterTarget): Observable<Survey> {
    const appSurvey: SurveyData = { Type: 'application', Source: 'Portal', isGlobal: true };
    return forkJoin({
      data: target.isGlobal ? of(appSurvey) : this.registerRequestForSurvey(target),
      chunk: defer(() => import('./happiness-meter.component')),
    });
  }

  /** Registers a submitted request in the back office, so that the user can rate it in the survey. */
  private registerRequestForSurvey({ name, code }: HappinessMeterTarget): Observable<SurveyData> {
    const entry = new HappinessMeterEntry({ serviceDescription: name, serviceCode: code });
    return this.client.createOrModifyOrRenewRequest(entry).pipe(
      map((response) => response?.requestNumber),
      // Without a number, the survey cannot open.
      filter((transactionId) => !!transactionId),
      map((transactionId) => this.createRequestSurvey(code, transactionId)),
    );
  }

  private createRequestSurvey(serviceCode?: string, transactionId?: string): SurveyData {
    const account = this.auth.contact.value;
    const mobileNumber = account?.organization
      ? account.organization.authorMobileNumber
      : account?.contact?.mobileNumber;
    return {
      Type: 'transaction',
      Email: account?.emailAddress,
      Username: account?.emailAddress,
      Mobile: mobileNumber,
      ServiceCode: serviceCode,
      TransactionId: transactionId,
      Source: 'Portal',
      isGlobal: false,
    };
  }

  /** Shows the survey until it closes. Returns false if it closes because another page opens or the session ends. */
  private async showSurvey({ data, chunk }: Survey): Promise<boolean> {
    const name = this.translate.instant('header.happinessMeter.label');
    const { role } = await this.modals.open(chunk.HappinessMeterComponent, name, {
      componentProps: { data },
      cssClass: 'velmo-survey',
    });
    return role !== CLOSED_BY_APP;
  }

  private showResubmissionMessage() {
    return this.dialogs.showMessage(`${SUBMIT}.successMessageTitle`, `${SUBMIT}.resubmitSuccessMessage`);
  }

  /** Asks whether the user wants to submit another request. If not, opens the dashboard instead of the empty form. */
  private async offerAnotherRequest(target: HappinessMeterTarget) {
    const result = await this.dialogs.open({
      title: this.translate.instant(`${SUBMIT}.successMessageTitle`),
      message: target.description ?? this.translate.instant(`${SUBMIT}.submiteAnotherForm`),
      confirm: true,
    });
    if (result !== 'onConfirm') this.openDashboard();
  }

  private openDashboard() {
    this.commonService.replacePage('/dashboard');
  }
}
