import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CommonService } from '../../../common/common.service';
import { AttachmentListComponent } from '../../../forms/fields/attachment-list.component';
import { nameOf } from '../../request-form/row-list';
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
      [caption]="one.declaration.caption"
      [cells]="one.declaration.cells"
      [openable]="one.editable"
      [removable]="removable()"
      (opened)="one.open($event)"
      (removed)="one.remove($event)"
    >
      <ng-template let-member>
        @for (kind of kinds; track kind.key) {
          @if (member[kind.key]?.length) {
            <p class="velmo-muted">{{ kind.caption | translate }}</p>
            <app-attachment-list
              [files]="member[kind.key]"
              [of]="(kind.caption | translate) + ' – ' + nameOf(member, one.declaration.cells)"
              [locked]="true"
              (download)="common.downloadFile($event, $event.downloadUrl)"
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

  protected readonly common = inject(CommonService);
  protected readonly nameOf = nameOf;
  protected readonly kinds = [
    { key: 'cv', caption: 'forms.labels.cvField' },
    { key: 'passportcopy', caption: 'forms.labels.passportcopyField' },
  ];
}
