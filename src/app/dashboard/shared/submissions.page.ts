import { computed, Directive, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { IonButton, IonContent, IonHeader, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, NEVER, Observable, throwError } from 'rxjs';
import { AuthClient } from '../../api/auth';
import { OptionItem, Page } from '../../api/shared';
import { AuthService } from '../../common/auth/auth.service';
import { HeaderWithBackarrowComponent } from '../../common/chrome/header-with-backarrow.component';
import { plainNumber } from '../../common/entries';
import { HistoryService } from '../../common/navigation/history.service';
import { DataPage } from '../../common/page/data-page';
import { LoadedDirective } from '../../common/page/loaded.directive';
import { PagerComponent } from '../../common/page/pager.component';
import { RequestStatusOptions } from '../../common/request-status';
import { isOnScreen } from '../../device/keyboard.service';
import { renamed } from '../../forms/choice-lists.service';
import { SheetsService } from '../../forms/sheets/sheets.service';
import { Submission } from './submission';
import { SubmissionListComponent } from './submission-list.component';

export const SubmissionsPageImports = [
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

/**
 * All submissions of the signed-in person, a page at a time, with a filter by number and status. They begin
 * unfiltered; Search and every move of the pager go through the filter.
 */
@Directive()
export abstract class SubmissionsPage<T extends Submission> extends DataPage {
  protected readonly client = inject(AuthClient);
  private readonly auth = inject(AuthService);
  private readonly history = inject(HistoryService);
  private readonly router = inject(Router);
  private readonly sheets = inject(SheetsService);

  abstract readonly title: string;
  protected abstract all(pageIndex: number, pageSize: number): Observable<Page<T> | null>;
  protected abstract filtered(filter: object, pageIndex: number, pageSize: number): Observable<Page<T> | null>;
  abstract readonly onClickNavigation: (submission: T) => void;
  protected firstSize() {
    return 10;
  }

  readonly requestStatus = signal<OptionItem | null>(null);
  protected readonly isPressed = isOnScreen();
  protected readonly statuses = computed(
    () => RequestStatusOptions[this.translate.currentLang() === 'en' ? 'en' : 'ar'],
  );
  protected readonly status = computed(() => renamed(this.requestStatus(), this.statuses())?.label);
  readonly requestNumber = signal<string | null>(null);

  readonly submissions = this.loadsPages(
    (page, size, filter?: object) =>
      (filter ? this.filtered(filter, page, size) : this.all(page, size)).pipe(
        catchError((reason) => this.leadVisitor(reason)),
      ),
    this.firstSize(),
  );
  readonly hasPager = computed(() => this.submissions.totalCount() > this.submissions.pageSize());

  /** The page opens to everybody, but the back office tells a visitor nothing: he signs in first, and comes back. */
  private leadVisitor(reason: { status?: number }): Observable<never> {
    if (reason.status !== 401 || this.auth.user.value) return throwError(() => reason);
    const queryParams = { Source: this.router.url };
    this.history.replace(this.router.createUrlTree(['/sign-in'], { queryParams }).toString());
    return NEVER;
  }

  protected load() {
    const [page, filter] = this.submissions.newest ?? [1];
    // one that has been taken out of the fields since is none any more
    this.submissions.ask(page, this.requestStatus() || this.requestNumber() ? filter : undefined);
  }

  /** Whoever comes back wants to know what became of them. */
  protected override refresh() {
    super.refresh(true);
  }

  onSearchFilter(pageIndex: number) {
    this.submissions.ask(pageIndex, {
      requestStatus: this.requestStatus()?.value,
      requestNumber: this.requestNumber(),
    });
  }

  onPaginationChange(pageIndex: number) {
    this.onSearchFilter(pageIndex);
  }

  protected readNumber(text: string) {
    this.requestNumber.set(plainNumber(text));
  }

  async chooseStatus() {
    const chosen = await this.sheets.chooseItems({
      title: this.translate.instant('forms.labels.requestStatus'),
      options: this.statuses(),
      chosen: [this.requestStatus() ?? []].flat(),
      multiple: false,
      search: true,
      clear: true,
    });
    if (chosen) this.requestStatus.set(chosen[0] ?? null);
  }
}
