import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { defer, filter, firstValueFrom, forkJoin, map, Observable, of, timeout } from 'rxjs';
import { HappinessMeterClient, HappinessMeterEntry } from '../../api/happiness-meter';
import { AuthService } from '../auth/auth.service';
import { CommonService } from '../common.service';
import { DialogService, GIVEN_UP } from '../dialog/dialog.service';
import { AppLocation } from '../navigation/app-location';
import { BegunForms } from '../navigation/begun-forms';
import { HistoryService } from '../navigation/history.service';
import { ModalService } from '../page/modal.service';
import { SurveyData } from './survey-address';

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
const PATIENCE = 5000;

const SUBMIT = 'forms.notifications.submit';
type Survey = [data: SurveyData, file: typeof import('./happiness-meter.component')];

/** Opens the department's satisfaction survey, after a request or for the app as a whole. */
@Injectable({ providedIn: 'root' })
export class HappinessMeterService {
  private readonly client = inject(HappinessMeterClient);
  private readonly auth = inject(AuthService);
  private readonly commonService = inject(CommonService);
  private readonly history = inject(HistoryService);
  private readonly location = inject(AppLocation);
  private readonly begunForms = inject(BegunForms);
  private readonly dialogs = inject(DialogService);
  private readonly modals = inject(ModalService);
  private readonly translate = inject(TranslateService);

  async openHappinessMeter(target: HappinessMeterTarget, isResubmission: boolean) {
    const { hideConfirmationPopup: isPressed, isLast } = target;
    const { shown } = this.location;
    const survey = await this.find(target, isPressed);
    // whoever has gone elsewhere meanwhile, or fills in another form, is left alone
    if (!isPressed && (this.location.shown !== shown || this.begunForms.isInSight)) return;
    if (survey) await this.show(survey);
    if (isResubmission && survey)
      await this.dialogs.message(`${SUBMIT}.successMessageTitle`, `${SUBMIT}.resubmitSuccessMessage`);
    if (isResubmission || isLast) this.history.returnTo('/dashboard');
    else if (survey && !isPressed) await this.askForAnother(target);
  }

  /** What the survey needs. Without a line there is none. Only who has pressed for it waits under the overlay. */
  private find(target: HappinessMeterTarget, isPressed?: boolean): Promise<Survey | undefined> {
    const application: SurveyData = { Type: 'application', Source: 'Portal', isGlobal: true };
    const data = target.isGlobal ? of(application) : this.register(target);
    const survey = forkJoin([data, defer(() => import('./happiness-meter.component'))]);
    if (isPressed) return this.commonService.send(survey);
    return firstValueFrom(survey.pipe(timeout(PATIENCE))).catch(() => undefined);
  }

  /** Records the transaction with the back office; without a number there is no survey. */
  private register(target: HappinessMeterTarget): Observable<SurveyData> {
    const account = this.auth.contact.value;
    const entry = new HappinessMeterEntry({ serviceDescription: target.name, serviceCode: target.code });
    return this.client.createOrModifyOrRenewRequest(entry).pipe(
      filter((answer) => !!answer?.requestNumber),
      map((answer) => ({
        Type: 'transaction',
        Email: account?.emailAddress,
        Username: account?.emailAddress,
        Mobile: account?.organization ? account.organization.authorMobileNumber : account?.contact?.mobileNumber,
        ServiceCode: target.code,
        TransactionId: answer!.requestNumber,
        Source: 'Portal',
        isGlobal: false,
      })),
    );
  }

  private async show([data, file]: Survey) {
    const name = this.translate.instant('header.happinessMeter.label');
    const { shown } = this.location;
    const { role } = await this.modals.open(file.HappinessMeterComponent, name, {
      componentProps: { data },
      cssClass: 'velmo-survey',
      closed: 'onDidDismiss',
    });
    // nor does anything follow it when further steps back have led away meanwhile
    if (role === GIVEN_UP || this.location.shown !== shown) await new Promise(() => undefined);
  }

  private async askForAnother(target: HappinessMeterTarget) {
    const answer = await this.dialogs.open({
      title: this.translate.instant(`${SUBMIT}.successMessageTitle`),
      message: target.description ?? this.translate.instant(`${SUBMIT}.submiteAnotherForm`),
      confirm: true,
      ofPage: true,
    });
    if (answer !== 'onConfirm') this.history.returnTo('/dashboard');
  }
}
