import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { defer } from 'rxjs';
import { HappinessMeterClient, HappinessMeterEntry } from '../../api/happiness-meter';
import { AuthService } from '../auth/auth.service';
import { CommonService } from '../common.service';
import { DialogService, GIVEN_UP } from '../dialog/dialog.service';
import { AppLocation } from '../navigation/app-location';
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
  hideConfirmationPopup?: boolean;
}

const SUBMIT = 'forms.notifications.submit';

/** Opens the department's satisfaction survey, after a request or for the app as a whole. */
@Injectable({ providedIn: 'root' })
export class HappinessMeterService {
  private readonly client = inject(HappinessMeterClient);
  private readonly auth = inject(AuthService);
  private readonly commonService = inject(CommonService);
  private readonly history = inject(HistoryService);
  private readonly location = inject(AppLocation);
  private readonly dialogs = inject(DialogService);
  private readonly modals = inject(ModalService);
  private readonly translate = inject(TranslateService);

  async openHappinessMeter(target: HappinessMeterTarget, isResubmission: boolean) {
    const application: SurveyData = { Type: 'application', Source: 'Portal', isGlobal: true };
    const transaction = target.isGlobal ? application : await this.register(target);
    if (transaction) await this.survey(transaction);
    if (!isResubmission) return transaction && !target.hideConfirmationPopup && this.askForAnother(target);
    if (transaction) await this.dialogs.message(`${SUBMIT}.successMessageTitle`, `${SUBMIT}.resubmitSuccessMessage`);
    return this.history.returnTo('/dashboard');
  }

  /** Records the transaction with the back office; without a number there is no survey. */
  private async register(target: HappinessMeterTarget): Promise<SurveyData | undefined> {
    const account = this.auth.contact.value;
    const entry = new HappinessMeterEntry({ serviceDescription: target.name, serviceCode: target.code });
    const answer = await this.commonService.send(this.client.createOrModifyOrRenewRequest(entry));
    if (!answer?.requestNumber) return undefined;
    return {
      Type: 'transaction',
      Email: account?.emailAddress,
      Username: account?.emailAddress,
      Mobile: account?.organization ? account.organization.authorMobileNumber : account?.contact?.mobileNumber,
      ServiceCode: target.code,
      TransactionId: answer.requestNumber,
      Source: 'Portal',
      isGlobal: false,
    };
  }

  private async survey(data: SurveyData) {
    const file = await this.commonService.send(defer(() => import('./happiness-meter.component')));
    // without a line there is no survey, either
    if (!file) return;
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
