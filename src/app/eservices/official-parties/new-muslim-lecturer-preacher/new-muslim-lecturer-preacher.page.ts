/*
 * Connects the shared request form to the service for lecturers and preachers. The page adds no
 * behaviour of its own to `RequestPage`: it supplies the configuration, and the fields and most of
 * the account mapping come from the definition next to it.
 */
import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import {
  MuslimLecturerPreacherClient,
  MuslimLecturerPreacherRequestDetail,
} from '../../../api/muslim-lecturer-preacher';
import { RequestConfig, submittedTitles } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { applicantMapping, definition } from './new-muslim-lecturer-preacher.definition';

/**
 * A prefix and not a complete key. The new form adds `NewMuslimLecturer` to it, and the submitted
 * titles are built from the prefix with `MuslimLecturer`.
 */
const title = 'forms.headers.requestForMuftiMuslimScholarMuslimLecturerPreacher';

/** Page where an organisation requests a lecturer or preacher for an event. */
@Component({
  selector: 'app-new-muslim-lecturer-preacher',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewMuslimLecturerPreacherPage extends RequestPage<MuslimLecturerPreacherRequestDetail> {
  /**
   * `requestProvider` is added to the shared mapping here, with the full name of the organisation,
   * while the mufti page takes `organization.name`.
   */
  override readonly config: RequestConfig<MuslimLecturerPreacherRequestDetail> = {
    service: 'NewMuslimLecturerPreacher',
    entityName: 'qz_requestprovidelecturerreligiousactivity',
    client: inject(MuslimLecturerPreacherClient),
    termsAndConditions: { audience: '2', group: '2', card: '0' },
    titles: { new: `${title}NewMuslimLecturer`, ...submittedTitles(`${title}MuslimLecturer`) },
    lacksIsFound: true,
    accountMapping: { ...applicantMapping, requestProvider: 'organization.fullName' },
    definitions: { new: definition },
  };
}

export const NewMuslimLecturerPreacherPageModule: Routes = [{ path: '', component: NewMuslimLecturerPreacherPage }];
