import { Component, inject } from '@angular/core';
import { AsyncPipe } from '@angular/common';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { filter, fromEvent, merge } from 'rxjs';
import { CommonService } from '../common/common.service';
import { PlatformService } from '../device/platform.service';

/** Priority of the handler that disables the back button. Dialogs and menus have a lower priority. */
const BACK_BUTTON_PRIORITY = 10_000;

/**
 * Loading overlay that covers the whole app. While it is visible, clicks, keys and the back button have no effect. But the
 * user can continue to type in a field, because some fields load data while the user types.
 */
@Component({
  selector: 'app-loading-spinner',
  imports: [AsyncPipe, TranslatePipe],
  template: `
    @if (loading | async) {
      <div
        id="loader-overlay"
        class="page-preloader overlay"
        role="status"
        [attr.aria-label]="'ariaLabels.loading' | translate"
      >
        <span></span><span></span><span></span>
      </div>
    }
  `,
  styles: `
    .overlay {
      position: fixed;
      inset: 0;
      z-index: 99999;
      display: grid;
      place-items: center;
      background: rgb(10 30 34 / 55%);
    }
    span {
      grid-area: 1 / 1;
      border: 3px solid transparent;
      border-block-start-color: #ffffff;
      border-radius: 50%;
      animation: turn 2s linear infinite;
    }
    span:nth-child(1) {
      width: 96px;
      height: 96px;
    }
    span:nth-child(2) {
      width: 72px;
      height: 72px;
      border-block-start-color: #a9c8cb;
      animation-duration: 3s;
    }
    span:nth-child(3) {
      width: 48px;
      height: 48px;
      border-block-start-color: #e3c27a;
      animation-duration: 1.5s;
    }
    @keyframes turn {
      to {
        transform: rotate(360deg);
      }
    }
  `,
})
export class LoadingSpinnerComponent {
  private readonly commonService = inject(CommonService);
  readonly loading = this.commonService.loadingChange;

  constructor() {
    inject(PlatformService).registerBackButtonHandler(BACK_BUTTON_PRIORITY, (runNextHandler) => {
      if (!this.loading.value) runNextHandler();
    });
    // The capture phase comes before the listeners of the covered page.
    const whenFired = (type: string) => fromEvent(window, type, { capture: true });
    merge(whenFired('click'), whenFired('keydown'))
      .pipe(
        filter((event) => this.loading.value && !isTyping(event)),
        takeUntilDestroyed(),
      )
      .subscribe((event) => {
        event.preventDefault();
        event.stopImmediatePropagation();
      });
  }
}

/** Whether an event is a key that changes the focused field or leaves it with Tab. */
function isTyping({ type, target, key }: Event & { key?: string }): boolean {
  const isInField = (target as Element).matches('input, select, textarea');
  return type === 'keydown' && isInField && key !== 'Enter' && key !== 'Escape';
}
