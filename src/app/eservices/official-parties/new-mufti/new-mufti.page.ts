/*
 * Runs the request form for a mufti and handles what is special about it: the place of the event
 * is an object with coordinates. Stored requests are reduced to the parts the map field needs, a
 * submit without coordinates is stopped, and the outgoing body gets a time.
 */
import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { MuftiMuslimScholarClient, MuftiMuslimScholarRequestDetail } from '../../../api/mufti-muslim-scholar';
import { Model } from '../../../forms/form-definition';
import { formatCompactTime } from '../../../forms/dates';
import { RequestConfig, submittedTitles } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { applicantMapping } from '../new-muslim-lecturer-preacher/new-muslim-lecturer-preacher.definition';
import { definition } from './new-mufti.definition';

const title = 'forms.headers.requestForMuftiMuslimScholarMuslimLecturerPreacherNewMufti';

/** Page to request a mufti for an event. */
@Component({
  selector: 'app-new-mufti',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewMuftiPage extends RequestPage<MuftiMuslimScholarRequestDetail> {
  /**
   * `applicantMapping` has no path for the organisation, so the page adds `requestProvider`. The
   * form hides that field if the account gives no name.
   */
  override readonly config: RequestConfig<MuftiMuslimScholarRequestDetail> = {
    service: 'NewMuslimLecturerPreacher',
    entityName: 'qz_requestadvisoryboard',
    client: inject(MuftiMuslimScholarClient),
    termsAndConditions: { audience: '2', group: '2', card: '0' },
    titles: { new: title, ...submittedTitles(title) },
    accountMapping: { ...applicantMapping, requestProvider: 'organization.name' },
    definitions: { new: definition },
  };

  protected override getFormValuesFromStoredRequest({ executionPlace }: MuftiMuslimScholarRequestDetail): Model {
    // A stored request can lack a place. The empty object keeps the destructuring from throwing.
    const { address, lat, long } = executionPlace ?? {};
    // Always an object, even with three undefined parts, because `confirmSubmit` destructures it.
    return { executionPlace: { address, lat, long } };
  }

  /** Prevents the submit if the place of the event has no coordinates. */
  protected override async confirmSubmit() {
    const { lat, long } = this.model()['executionPlace'];
    // An address alone is not enough: `{ address, lat: undefined }` shows the error and returns
    // false.
    if (lat && long) return true;
    await this.dialogs.showError('forms.notifications.submit.locationErrorMsgDetails');
    return false;
  }

  protected override adaptRequestBodyToApi(requestBody: Model): Model {
    // Copies the body instead of changing it. `time` comes last, so it replaces a value of the
    // same name.
    return { ...requestBody, time: formatCompactTime() };
  }
}

export const NewMuftiPageModule: Routes = [{ path: '', component: NewMuftiPage }];
