import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CommonService } from '../../../common/common.service';
import { AttachmentListComponent } from '../../../forms/fields/attachment-list.component';
import { getRowName } from '../../request-form/row-list';
import { RowsComponent } from '../../request-form/rows.component';
import { Board } from './board';

/** The members of a board with their files. */
@Component({
  selector: 'app-board',
  imports: [AttachmentListComponent, RowsComponent, TranslatePipe],
  template: `
    @let one = board();
    <app-rows
      [rows]="one.rows"
      [titleKey]="one.config.titleKey"
      [columns]="one.config.columns"
      [editable]="one.isEditable"
      [removable]="removable()"
      (edited)="one.editMember($event)"
      (removed)="one.removeRow($event)"
    >
      <ng-template let-member>
        @for (kind of documentTypes; track kind.key) {
          @if (member[kind.key]?.length) {
            <p class="velmo-muted">{{ kind.label | translate }}</p>
            <app-attachment-list
              [files]="member[kind.key]"
              [fieldLabel]="(kind.label | translate) + ' – ' + getRowName(member, one.config.columns)"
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
export class BoardComponent {
  readonly board = input.required<Board>();
  readonly removable = input(false);

  protected readonly commonService = inject(CommonService);
  protected readonly getRowName = getRowName;
  protected readonly documentTypes = [
    { key: 'cv', label: 'forms.labels.cvField' },
    { key: 'passportcopy', label: 'forms.labels.passportcopyField' },
  ];
}
