import { Location } from '@angular/common';
import { inject, Injectable } from '@angular/core';
import { CanDeactivateFn, Router } from '@angular/router';
import { confirmBeforeUnload } from '../../device/page-unload';
import { CommonService } from '../common.service';
import { DialogService } from '../dialog/dialog.service';
import { ModalService } from '../page/modal.service';
import { Drafts } from './drafts';
import { isReplacement, PageHistory } from './page-history';

/** Asks the user for confirmation before their input is lost. */
@Injectable({ providedIn: 'root' })
export class UnsavedChangesDialog {
  private readonly dialogs = inject(DialogService);
  private readonly drafts = inject(Drafts);

  /** Makes the browser ask before the user closes the tab. */
  startProtectingBrowserTab() {
    confirmBeforeUnload(() => this.drafts.hasInput);
  }

  /**
   * Asks whether the user wants to lose their input. Returns true if they click "Yes". `messageKey` is the part of the
   * translation key after "forms.notifications.submit.".
   */
  async confirm(messageKey = 'leaveForm'): Promise<boolean> {
    const title = 'forms.notifications.get.noteMessageTitle';
    const message = `forms.notifications.submit.${messageKey}`;
    return (await this.dialogs.showMessage(title, message, { confirm: 'yes' })) === 'onConfirm';
  }

  /**
   * Call this before the app reloads or a website replaces it, because this deletes all input. Returns false if the user
   * wants to keep their input.
   */
  async confirmUnload(messageKey?: string): Promise<boolean> {
    const canUnload = !this.drafts.hasInput || (await this.confirm(messageKey));
    // Otherwise the browser would ask again.
    if (canUnload) this.drafts.deleteAllInput();
    return canUnload;
  }
}

/**
 * Guard of all pages. The back button first closes an open dialog or menu. Then it leaves the page, but asks before the
 * user loses their input. Other navigations need no confirmation, because the input becomes a draft.
 */
export const leavePageGuard: CanDeactivateFn<unknown> = async () => {
  // `inject()` works only before the first "await".
  const router = inject(Router);
  const drafts = inject(Drafts);
  const dialog = inject(UnsavedChangesDialog);
  const modals = inject(ModalService);
  const commonService = inject(CommonService);
  if (inject(PageHistory).isClosingPage) return true;

  const navigation = router.currentNavigation()!;
  // The history entry of a URL that the user has typed has no state.
  const isBackButton = navigation.trigger === 'popstate' && inject(Location).getState() !== null;
  if (isBackButton) {
    if (commonService.showLoader) return false;
    const hasClosedDialogOrMenu = (await modals.closeTop()) || (await commonService.closeMenu());
    if (hasClosedDialogOrMenu) return false;
  }

  const forms = drafts.findUnsavedForms(router.url);
  // At the start of the history, the back arrow replaces the page with the home page.
  const isGoingBack = isBackButton || isReplacement(navigation);
  const losesInput = forms.some((form) => isGoingBack || !form.canBecomeDraft);
  if (!losesInput) return true;
  const isConfirmed = await dialog.confirm();
  // Otherwise the input would become a draft.
  if (isConfirmed) forms.forEach((form) => form.markAsSaved());
  return isConfirmed;
};
