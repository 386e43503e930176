import { inject, Injectable } from '@angular/core';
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
   * Shows the survey about a submitted request. Then offers another request, or opens the dashboard. Does nothing as soon
   * as the user has left the page of the request, or has started to fill in the next one.
   */
  private async openSurveyAfterRequest(target: HappinessMeterTarget, isResubmission: boolean) {
    const { url } = this.router;
    const hasLeftPage = () => this.router.url !== url;
    const survey = await this.loadSurveyInTime(target);
    const hasStartedNextRequest = !!this.drafts.findUnsavedForm(url);
    if (hasLeftPage() || hasStartedNextRequest) return;
    if (survey) await this.showSurvey(survey);
    // The survey also closes when the user opens another page, or when their session ends.
    if (hasLeftPage()) return;

    const canSubmitAnotherRequest = !isResubmission && !target.isLast;
    if (canSubmitAnotherRequest) {
      if (survey) await this.askToSubmitAnotherRequest(target);
      return;
    }
    if (survey && isResubmission)
      await this.dialogs.showMessage(`${SUBMIT}.successMessageTitle`, `${SUBMIT}.resubmitSuccessMessage`);
    this.openDashboardInsteadOf(url);
  }

  /** Asks whether the user wants to submit another request, and opens the dashboard if they decline. */
  private async askToSubmitAnotherRequest(target: HappinessMeterTarget) {
    const { url } = this.router;
    const result = await this.dialogs.open({
      title: this.translate.instant(`${SUBMIT}.successMessageTitle`),
      message: target.description ?? this.translate.instant(`${SUBMIT}.submiteAnotherForm`),
      confirm: true,
    });
    if (result !== 'onConfirm') this.openDashboardInsteadOf(url);
  }

  /** Opens the dashboard, unless the user has already left the page of their request. */
  private openDashboardInsteadOf(requestUrl: string) {
    if (this.router.url === requestUrl) this.commonService.replacePage('/dashboard');
  }

  /** Loads the survey. Returns undefined if it fails to load or takes too long, because nobody has asked for it. */
  private loadSurveyInTime(target: HappinessMeterTarget): Promise<Survey | undefined> {
    return firstValueFrom(this.loadSurvey(target).pipe(timeout(SURVEY_TIMEOUT))).catch(() => undefined);
  }

  private loadSurvey(target: HappinessMeterTarget): Observable<Survey> {
    const appSurvey: SurveyData = { Type: 'application', Source: 'Portal', isGlobal: true };
    const data = target.isGlobal ? of(appSurvey) : this.registerRequestForSurvey(target);
    const chunk = defer(() => import('./happiness-meter.component'));
    return forkJoin({ data, chunk });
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

  /** Opens the survey and waits until it closes. */
  private async showSurvey({ data, chunk }: Survey) {
    const name = this.translate.instant('header.happinessMeter.label');
    await this.modals.open(chunk.HappinessMeterComponent, name, {
      componentProps: { data },
      cssClass: 'velmo-survey',
    });
  }
}
