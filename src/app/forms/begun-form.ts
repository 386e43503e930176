import { DestroyRef, ElementRef, inject } from '@angular/core';
import { DialogService } from '../common/dialog/dialog.service';
import { HistoryService } from '../common/navigation/history.service';
import { PlatformService } from '../device/platform.service';

/** Below all that may lie above a page. */
const PRIORITY = 1;

/** Asks whoever steps back from a page in whose form he has entered something. What the app fills in is no entry. */
export function askBeforeLeaving(form: () => object | undefined) {
  const page: Element | undefined = inject(ElementRef, { optional: true })?.nativeElement;
  const dialogs = inject(DialogService);
  const history = inject(HistoryService);
  let begun: object | undefined;
  page?.addEventListener('input', () => (begun = form()));
  const ask = async () => {
    const keys = ['get.noteMessageTitle', 'submit.leaveForm'].map((key) => `forms.notifications.${key}`);
    const answer = await dialogs.message(keys[0], keys[1], { confirm: true });
    if (answer === 'onConfirm') history.leavePage();
  };
  const steps = inject(PlatformService).onBackButton(PRIORITY, (next) => {
    const isBegun = begun && begun === form() && !page!.closest('[inert]');
    // the kit would wait for a promise before it takes the next press
    if (isBegun) void ask();
    else next();
  });
  inject(DestroyRef).onDestroy(() => steps.unsubscribe());
}
