import { HttpClient } from '@angular/common/http';
import { Component, computed, DestroyRef, ElementRef, inject, input, output, signal, viewChild } from '@angular/core';
import { IonIcon, IonSpinner } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, map, startWith, Subject, switchMap } from 'rxjs';
import { settings } from '../../../settings';

/** Which number below `range`, taken as salt, makes `key` of the password `name`? Only trying tells. */
interface CaptchaChallenge {
  name: string;
  range: number;
  rounds: number;
  key: string;
  /** For how many seconds the answer counts. */
  lifetime: number;
}

let captchaCount = 0;

const encodeText = (text: string) => new TextEncoder().encode(text);

async function solveChallenge({ name, range, rounds, key }: CaptchaChallenge) {
  const password = await crypto.subtle.importKey('raw', encodeText(name), 'PBKDF2', false, ['deriveBits']);
  for (let candidate = 0; candidate < range; candidate++) {
    const algorithm = { name: 'PBKDF2', hash: 'SHA-256', salt: encodeText(String(candidate)), iterations: rounds };
    const bits = await crypto.subtle.deriveBits(algorithm, password, 256);
    if (btoa(String.fromCharCode(...new Uint8Array(bits))) === key) return `${name} ${candidate}`;
  }
  throw new Error('The captcha challenge has no solution.');
}

/** Lets the device of a visitor work for a moment, which machines that send by the thousand cannot afford. */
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
            (click)="onClick($event)"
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

  /** The form was to be sent without the check. */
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
  /** Until when the answer counts. */
  private expiresAt = 0;
  private readonly retries = new Subject<void>();
  private timer?: ReturnType<typeof setTimeout>;

  constructor() {
    this.destroyRef.onDestroy(() => clearTimeout(this.timer));
  }

  /** Ticks the box. While no riddle has come, a further press asks for another one. */
  protected onClick(event: Event) {
    if (this.isChecked()) {
      event.preventDefault();
      this.retries.next();
      return;
    }
    this.state.set('checking');
    this.pendingCaptcha = this.solveCaptcha();
  }

  private async solveCaptcha() {
    try {
      const challenge = await this.loadChallenge();
      const response = await solveChallenge(challenge);
      if (this.destroyRef.destroyed) return;
      this.expiresAt = challenge.expiresAt;
      this.timer = setTimeout(() => this.reset('expired'), this.expiresAt - Date.now());
      this.state.set('passed');
      this.solved.emit({ response });
    } catch {
      this.state.set('failed');
    }
  }

  private loadChallenge() {
    const callApi = () => {
      const startedAt = Date.now();
      return this.http
        .get<CaptchaChallenge>(settings.captchaUrl)
        .pipe(map((challenge) => ({ ...challenge, expiresAt: startedAt + challenge.lifetime * 1000 })));
    };
    return firstValueFrom(this.retries.pipe(startWith(undefined), switchMap(callApi)));
  }

  /** Ends with the check that is running. A phone that sleeps stops its timers; the clock goes on. */
  async waitForResult() {
    await this.pendingCaptcha;
    if (this.state() === 'passed' && Date.now() >= this.expiresAt) this.reset('expired');
  }

  /** An answer counts once, and not for long. */
  reset(state: 'open' | 'expired') {
    clearTimeout(this.timer);
    this.state.set(state);
    this.expired.emit();
  }

  focus() {
    this.checkbox().nativeElement.focus();
  }
}
