import { HttpClient } from '@angular/common/http';
import { DOCUMENT, inject, Injectable } from '@angular/core';
import { CommonService } from '../common/common.service';
import { DialogService } from '../common/dialog/dialog.service';
import { UnsavedChangesDialog } from '../common/navigation/leave-page.guard';
import { PageHistory } from '../common/navigation/page-history';

/** Milliseconds after which the app stops waiting for the server. */
const SERVER_TIMEOUT = 10_000;

/**
 * Error dialog for a page whose chunk cannot be loaded. "Try again" reloads the app, because Firefox and older versions
 * of Chromium never load a failed chunk again without a reload.
 */
@Injectable({ providedIn: 'root' })
export class PageLoadError {
  private readonly commonService = inject(CommonService);
  private readonly dialogs = inject(DialogService);
  private readonly document = inject(DOCUMENT);
  private readonly history = inject(PageHistory);
  private readonly http = inject(HttpClient);
  private readonly unsavedChanges = inject(UnsavedChangesDialog);

  /** Shows the error, and reloads the app at the URL of the failed page if the user taps "Try again". */
  async show(url: string): Promise<void> {
    const result = await this.dialogs.showError('generic-error.text', { confirm: 'tryAgain' });
    if (result !== 'onConfirm') return;
    // Without a connection, the browser would replace the app with its offline page.
    if (!(await this.isServerAvailable())) return this.show(url);
    if (!(await this.unsavedChanges.confirmUnload())) return;
    // The back arrow of this page then leads to the visible page.
    this.history.addPage(url);
    this.document.location.reload();
  }

  private async isServerAvailable(): Promise<boolean> {
    const { pathname } = this.document.location;
    const request = this.http.head(pathname, { observe: 'response', cache: 'no-store', timeout: SERVER_TIMEOUT });
    return !!(await this.commonService.send(request));
  }
}
