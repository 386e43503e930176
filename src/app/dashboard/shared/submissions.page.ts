import { Directive, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonButton, IonContent, IonHeader, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, NEVER, Observable, throwError } from 'rxjs';
import { AuthClient } from '../../api/auth';
import { Page } from '../../api/shared';
import { AuthService } from '../../common/auth/auth.service';
import { HeaderWithBackarrowComponent } from '../../common/chrome/header-with-backarrow.component';
import { CommonService } from '../../common/common.service';
import { normalizeNumber } from '../../common/input-normalization';
import { LoadedDirective } from '../../common/page/loaded.directive';
import { PagerComponent } from '../../common/page/pager.component';
import { RequestStatusOptions } from '../../common/request-status';
import { dropdown } from '../../forms/form-definition';
import { FormFieldsModule } from '../../forms/form-fields.module';
import { FilteredListPage, ListConfig } from '../../informative/filtered-list/filtered-list-page';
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

/** HTTP status of a call that requires a sign-in. */
const UNAUTHORIZED = 401;
const STATUS = 'forms.labels.requestStatus';

/** Base class of the pages that list all submissions of the signed-in user, with a filter by number and status. */
@Directive()
export abstract class SubmissionsPage<T extends Submission> extends FilteredListPage<T> {
  protected readonly client = inject(AuthClient);
  private readonly auth = inject(AuthService);
  private readonly commonService = inject(CommonService);
  private readonly router = inject(Router);

  abstract readonly title: string;
  protected abstract loadAllSubmissions(pageIndex: number, pageSize: number): Observable<Page<T> | null>;
  protected abstract loadFilteredSubmissions(
    filter: object,
    pageIndex: number,
    pageSize: number,
  ): Observable<Page<T> | null>;
  abstract readonly onClickNavigation: (submission: T) => void;

  override readonly config: ListConfig<T> = {
    createFilterFields: () => [
      dropdown('requestStatus', STATUS, {
        required: false,
        search: true,
        hideLabel: true,
        placeholder: STATUS,
        options: RequestStatusOptions[this.translate.currentLang() === 'en' ? 'en' : 'ar'],
      }),
    ],
    loadAll: (page, size) =>
      this.loadAllSubmissions(page, size).pipe(catchError((error) => this.redirectVisitorToSignIn(error))),
    loadFiltered: ({ requestStatus, requestNumber = null }, page, size) => {
      const filter = { requestStatus: requestStatus ?? undefined, requestNumber };
      return this.loadFilteredSubmissions(filter, page, size!).pipe(
        catchError((error) => this.redirectVisitorToSignIn(error)),
      );
    },
  };

  /**
   * Redirects visitors to the sign-in page, because only signed-in users have submissions. Rethrows all other errors.
   */
  private redirectVisitorToSignIn(error: { status?: number }): Observable<never> {
    const isVisitor = !this.auth.user.value;
    const needsSignIn = isVisitor && error.status === UNAUTHORIZED;
    if (!needsSignIn) return throwError(() => error);
    const signInUrl = this.router.createUrlTree(['/sign-in'], { queryParams: { Source: this.router.url } });
    this.commonService.replacePage(signInUrl.toString());
    // Never emits, so that no error message appears before the sign-in page opens.
    return NEVER;
  }

  protected onRequestNumberInput(enteredNumber: string) {
    this.model()['requestNumber'] = normalizeNumber(enteredNumber);
  }
}
