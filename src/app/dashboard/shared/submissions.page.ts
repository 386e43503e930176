import { Directive, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonButton, IonContent, IonHeader, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, NEVER, Observable, of, throwError } from 'rxjs';
import { AuthClient } from '../../api/auth';
import { Page } from '../../api/shared';
import { AuthService } from '../../common/auth/auth.service';
import { HeaderWithBackarrowComponent } from '../../common/chrome/header-with-backarrow.component';
import { plainNumber } from '../../common/entries';
import { HistoryService } from '../../common/navigation/history.service';
import { LoadedDirective } from '../../common/page/loaded.directive';
import { PagerComponent } from '../../common/page/pager.component';
import { RequestStatusOptions } from '../../common/request-status';
import { isMade } from '../../forms/choice-lists.service';
import { pickList } from '../../forms/definition';
import { FormFieldsModule } from '../../forms/form-fields.module';
import { FilteredListPage, ListDeclaration } from '../../informative/filtered-list/filtered-list-page';
import { Submission } from './submission';
import { SubmissionListComponent } from './submission-list.component';

export const SubmissionsPageImports = [
  FormFieldsModule,
  HeaderWithBackarrowComponent,
  IonButton,
  IonContent,
  IonHeader,
  IonIcon,
  LoadedDirective,
  PagerComponent,
  SubmissionListComponent,
  TranslatePipe,
];

const STATUS = 'forms.labels.requestStatus';

/** All submissions of the signed-in person, with a filter by number and status that is always in sight. */
@Directive()
export abstract class SubmissionsPage<T extends Submission> extends FilteredListPage<T> {
  protected readonly client = inject(AuthClient);
  private readonly auth = inject(AuthService);
  private readonly history = inject(HistoryService);
  private readonly router = inject(Router);

  abstract readonly title: string;
  protected abstract all(pageIndex: number, pageSize: number): Observable<Page<T> | null>;
  protected abstract filtered(filter: object, pageIndex: number, pageSize: number): Observable<Page<T> | null>;
  abstract readonly onClickNavigation: (submission: T) => void;

  override readonly list: ListDeclaration<T> = {
    filter: () => [
      pickList('requestStatus', STATUS, {
        required: false,
        search: true,
        hideLabel: true,
        placeholder: STATUS,
        from: () => of(RequestStatusOptions[this.translate.currentLang() === 'en' ? 'en' : 'ar']),
      }),
    ],
    all: (page, size) => this.all(page, size).pipe(catchError((reason) => this.leadVisitor(reason))),
    search: ({ requestStatus, requestNumber = null }, page, size) =>
      this.filtered({ requestStatus: requestStatus ?? undefined, requestNumber }, page, size!).pipe(
        catchError((reason) => this.leadVisitor(reason)),
      ),
  };

  /** The page opens to everybody, but the back office tells a visitor nothing: he signs in first, and comes back. */
  private leadVisitor(reason: { status?: number }): Observable<never> {
    if (reason.status !== 401 || this.auth.user.value) return throwError(() => reason);
    const queryParams = { Source: this.router.url };
    this.history.replace(this.router.createUrlTree(['/sign-in'], { queryParams }).toString());
    return NEVER;
  }

  override load() {
    // a filter that has been taken out of the fields since is none any more
    const { newest } = this.rows;
    if (newest && !Object.values(this.model()).some(isMade)) this.rows.newest = [newest[0]];
    super.load();
  }

  /** Whoever comes back wants to know what became of them. */
  protected override refresh() {
    super.refresh(true);
  }

  protected readNumber(text: string) {
    this.model()['requestNumber'] = plainNumber(text);
  }
}
