import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CommonService } from '../../../common/common.service';
import { AttachmentListComponent } from '../../../forms/fields/attachment-list.component';
import { getRowName } from '../../request-form/row-list';
import { RowsComponent } from '../../request-form/rows.component';
import { BoardMemberList } from './board';

/** List of board members with their passport copies and CVs. */
@Component({
  selector: 'app-board',
  imports: [AttachmentListComponent, RowsComponent, TranslatePipe],
  template: `
    @let list = board();
    <app-rows
      [rows]="list.rows"
      [titleKey]="list.config.titleKey"
      [columns]="list.config.columns"
      [editable]="list.isEditable"
      [removable]="removable()"
      (edited)="list.editMember($event)"
      (removed)="list.removeRowAfterConfirmation($event)"
    >
      <ng-template let-member>
        @for (documentType of documentTypes; track documentType.key) {
          @if (member[documentType.key]?.length) {
            <p class="velmo-muted">{{ documentType.label | translate }}</p>
            <app-attachment-list
              [files]="member[documentType.key]"
              [fieldLabel]="(documentType.label | translate) + ' – ' + getRowName(member, list.config.columns)"
              [disabled]="true"
              (download)="commonService.downloadFile($event, $event.downloadUrl)"
            />
          }
        }
      </ng-template>
    </app-rows>
  `,
  styles: `
    p {
      margin-block: var(--velmo-space-3) 0;
    }
  `,
})
export class BoardMemberListComponent {
  readonly board = input.required<BoardMemberList>();
  readonly removable = input(false);

  protected readonly commonService = inject(CommonService);
  protected readonly getRowName = getRowName;
  protected readonly documentTypes = [
    { key: 'cv', label: 'forms.labels.cvField' },
    { key: 'passportcopy', label: 'forms.labels.passportcopyField' },
  ];
}
