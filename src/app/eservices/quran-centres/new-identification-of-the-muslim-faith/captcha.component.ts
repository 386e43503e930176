import { HttpClient } from '@angular/common/http';
import { Component, computed, DestroyRef, ElementRef, inject, input, output, signal, viewChild } from '@angular/core';
import { IonIcon, IonSpinner } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, map, startWith, Subject, switchMap } from 'rxjs';
import { settings } from '../../../settings';

/**
 * Captcha challenge: the browser must find the salt, a number below `range`, with which PBKDF2 derives `key` from the
 * password `name`.
 */
interface CaptchaChallenge {
  name: string;
  range: number;
  rounds: number;
  key: string;
  /** Time until the solution of the captcha expires, in seconds. */
  lifetime: number;
}

let captchaCount = 0;

const encodeText = (text: string) => new TextEncoder().encode(text);

/** Solves a captcha challenge by trying all possible salts. */
async function solveChallenge({ name, range, rounds, key: expectedKey }: CaptchaChallenge) {
  const password = await crypto.subtle.importKey('raw', encodeText(name), 'PBKDF2', false, ['deriveBits']);
  for (let salt = 0; salt < range; salt++) {
    const algorithm = { name: 'PBKDF2', hash: 'SHA-256', salt: encodeText(String(salt)), iterations: rounds };
    const derivedBits = await crypto.subtle.deriveBits(algorithm, password, 256);
    const derivedKey = btoa(String.fromCharCode(...new Uint8Array(derivedBits)));
    if (derivedKey === expectedKey) return `${name} ${salt}`;
  }
  throw new Error('The captcha challenge has no solution.');
}

/**
 * Captcha for visitors. The browser solves a proof-of-work challenge, which is too slow for bots that send many
 * requests.
 */
@Component({
  selector: 'app-human-check',
  imports: [IonIcon, IonSpinner, TranslatePipe],
  template: `
    <div class="velmo-field" [class.velmo-invalid]="errorKey()">
      <div class="velmo-choices">
        <label class="velmo-choice">
          <input
            #checkbox
            type="checkbox"
            required
            [attr.aria-describedby]="id"
            [attr.aria-invalid]="!!errorKey()"
            [checked]="isChecked()"
            (click)="onCheckboxClick($event)"
          />
          <span>
            {{ 'forms.humanCheck.label' | translate }}
            <span class="velmo-star" aria-hidden="true">*</span>
          </span>
          @if (state() === 'checking') {
            <ion-spinner name="crescent" aria-hidden="true" />
          }
        </label>
      </div>
      <div [id]="id" role="status">
        @if (errorKey(); as error) {
          <div class="velmo-error"><ion-icon name="alert-circle" aria-hidden="true" />{{ error | translate }}</div>
        } @else if (isChecked()) {
          <span class="hint">{{ 'forms.humanCheck.' + state() | translate }}</span>
        }
      </div>
    </div>
  `,
})
export class CaptchaComponent {
  private readonly http = inject(HttpClient);
  private readonly destroyRef = inject(DestroyRef);
  private readonly checkbox = viewChild.required<ElementRef<HTMLInputElement>>('checkbox');

  /** Whether the user has tried to submit the form. If so, an unsolved captcha shows an error. */
  readonly submitted = input(false);
  readonly solved = output<{ response: string }>();
  readonly expired = output();

  protected readonly id = `human-check-${captchaCount++}`;
  protected readonly state = signal<'open' | 'checking' | 'passed' | 'expired' | 'failed'>('open');
  protected readonly isChecked = computed(() => this.state() === 'checking' || this.state() === 'passed');
  protected readonly errorKey = computed(() => {
    if (this.state() === 'expired') return 'forms.humanCheck.expired';
    if (this.state() === 'failed') return 'generic-error.text';
    return this.state() === 'open' && this.submitted() ? 'forms.humanCheck.missing' : undefined;
  });
  private pendingCaptcha = Promise.resolve();
  /** Time when the solution of the captcha expires, as a timestamp in milliseconds. */
  private expiresAt = 0;
  private readonly retries = new Subject<void>();
  private expiryTimer?: ReturnType<typeof setTimeout>;

  constructor() {
    this.destroyRef.onDestroy(() => clearTimeout(this.expiryTimer));
  }

  /** Starts the captcha. If the user clicks again while the challenge is loading, repeats the API call. */
  protected onCheckboxClick(clickEvent: Event) {
    if (this.isChecked()) {
      // Prevents the user from clearing the captcha checkbox.
      clickEvent.preventDefault();
      this.retries.next();
      return;
    }
    this.state.set('checking');
    this.pendingCaptcha = this.solveCaptcha();
  }

  /** Loads a captcha challenge, solves it and emits the solution. */
  private async solveCaptcha() {
    try {
      const challenge = await this.loadCaptchaChallenge();
      const response = await solveChallenge(challenge);
      if (this.destroyRef.destroyed) return;
      this.expiresAt = challenge.expiresAt;
      this.expiryTimer = setTimeout(() => this.resetCaptcha('expired'), this.expiresAt - Date.now());
      this.state.set('passed');
      this.solved.emit({ response });
    } catch {
      this.state.set('failed');
    }
  }

  /** Loads a captcha challenge. When the user clicks again, cancels the pending API call and starts another one. */
  private loadCaptchaChallenge() {
    const callApi = () => {
      const callTime = Date.now();
      const response = this.http.get<CaptchaChallenge>(settings.captchaUrl);
      return response.pipe(map((challenge) => ({ ...challenge, expiresAt: callTime + challenge.lifetime * 1000 })));
    };
    const firstCallAndRetries = this.retries.pipe(startWith(undefined));
    return firstValueFrom(firstCallAndRetries.pipe(switchMap(callApi)));
  }

  /** Resolves when the captcha is solved or has failed. */
  async waitForCaptchaResult() {
    await this.pendingCaptcha;
    if (this.state() === 'passed' && Date.now() >= this.expiresAt) this.resetCaptcha('expired');
  }

  /** Resets the captcha, because each solution is valid only once and for a limited time. */
  resetCaptcha(newState: 'open' | 'expired') {
    clearTimeout(this.expiryTimer);
    this.state.set(newState);
    this.expired.emit();
  }

  focusCheckbox() {
    this.checkbox().nativeElement.focus();
  }
}
