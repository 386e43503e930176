import { HttpClient } from '@angular/common/http';
import { Component, computed, DestroyRef, ElementRef, inject, input, output, signal, viewChild } from '@angular/core';
import { IonIcon, IonSpinner } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, startWith, Subject, switchMap } from 'rxjs';
import { settings } from '../../../settings';

/** Which number below `range`, taken as salt, makes `key` of the password `name`? Only trying tells. */
interface Riddle {
  name: string;
  range: number;
  rounds: number;
  key: string;
  /** For how many seconds the answer counts. */
  lifetime: number;
}

let checks = 0;

const bytes = (text: string) => new TextEncoder().encode(text);

async function solve({ name, range, rounds, key }: Riddle) {
  const password = await crypto.subtle.importKey('raw', bytes(name), 'PBKDF2', false, ['deriveBits']);
  for (let answer = 0; answer < range; answer++) {
    const way = { name: 'PBKDF2', hash: 'SHA-256', salt: bytes(String(answer)), iterations: rounds };
    const bits = await crypto.subtle.deriveBits(way, password, 256);
    if (btoa(String.fromCharCode(...new Uint8Array(bits))) === key) return `${name} ${answer}`;
  }
  throw new Error('The riddle has no answer.');
}

/** Lets the device of a visitor work for a moment, which machines that send by the thousand cannot afford. */
@Component({
  selector: 'app-human-check',
  imports: [IonIcon, IonSpinner, TranslatePipe],
  template: `
    <div class="velmo-field" [class.velmo-invalid]="fault()">
      <div class="velmo-choices">
        <label class="velmo-choice">
          <input
            #box
            type="checkbox"
            required
            [attr.aria-describedby]="id"
            [attr.aria-invalid]="!!fault()"
            [checked]="isTicked()"
            (click)="press($event)"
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
        @if (fault(); as fault) {
          <div class="velmo-error"><ion-icon name="alert-circle" aria-hidden="true" />{{ fault | translate }}</div>
        } @else if (isTicked()) {
          <span class="hint">{{ 'forms.humanCheck.' + state() | translate }}</span>
        }
      </div>
    </div>
  `,
})
export class HumanCheckComponent {
  private readonly http = inject(HttpClient);
  private readonly destroyRef = inject(DestroyRef);
  private readonly box = viewChild.required<ElementRef<HTMLInputElement>>('box');

  /** The form was to be sent without the check. */
  readonly missed = input(false);
  readonly answered = output<{ response: string }>();
  readonly expired = output();

  protected readonly id = `human-check-${checks++}`;
  protected readonly state = signal<'open' | 'checking' | 'passed' | 'expired' | 'failed'>('open');
  protected readonly isTicked = computed(() => this.state() === 'checking' || this.state() === 'passed');
  protected readonly fault = computed(() => {
    if (this.state() === 'expired') return 'forms.humanCheck.expired';
    if (this.state() === 'failed') return 'generic-error.text';
    return this.state() === 'open' && this.missed() ? 'forms.humanCheck.missing' : undefined;
  });
  private running = Promise.resolve();
  /** Until when the answer counts. */
  private until = 0;
  private readonly presses = new Subject<void>();
  private timer?: ReturnType<typeof setTimeout>;

  constructor() {
    this.destroyRef.onDestroy(() => clearTimeout(this.timer));
  }

  /** Ticks the box. While no riddle has come, a further press asks for another one. */
  protected press(event: Event) {
    if (this.isTicked()) {
      event.preventDefault();
      return this.presses.next();
    }
    this.state.set('checking');
    this.running = this.run();
  }

  private async run() {
    try {
      const riddles = this.presses.pipe(
        startWith(undefined),
        switchMap(() => {
          this.until = Date.now();
          return this.http.get<Riddle>(settings.humanCheck);
        }),
      );
      const riddle = await firstValueFrom(riddles);
      const response = await solve(riddle);
      if (this.destroyRef.destroyed) return;
      this.until += riddle.lifetime * 1000;
      this.timer = setTimeout(() => this.end('expired'), this.until - Date.now());
      this.state.set('passed');
      this.answered.emit({ response });
    } catch {
      this.state.set('failed');
    }
  }

  /** Ends with the check that is running. A phone that sleeps stops its timers; the clock goes on. */
  async settle() {
    await this.running;
    if (this.state() === 'passed' && Date.now() >= this.until) this.end('expired');
  }

  /** An answer counts once, and not for long. */
  end(state: 'open' | 'expired') {
    clearTimeout(this.timer);
    this.state.set(state);
    this.expired.emit();
  }

  focus() {
    this.box().nativeElement.focus();
  }
}
