import { Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { DomSanitizer } from '@angular/platform-browser';
import { TranslatePipe } from '@ngx-translate/core';
import { AuthService } from '../auth.service';
import { LanguageService } from '../language.service';
import { SettingsService } from '../settings.service';
import { SurveyData, surveyAddress } from './survey-address';

/** The survey page of the back office, in a frame; a tap outside closes it. */
@Component({
  selector: 'app-happiness-meter',
  imports: [TranslatePipe],
  template: `<iframe [src]="address()" [title]="'header.happinessMeter.label' | translate"></iframe>`,
  styles: `
    iframe {
      flex: 1;
      border: 0;
    }
  `,
})
export class HappinessMeterComponent {
  private readonly sanitizer = inject(DomSanitizer);
  private readonly theme = inject(SettingsService).getSelectedTheme();
  private readonly signedIn = !!inject(AuthService).contact.value;
  private readonly language = toSignal(inject(LanguageService).languageSubject);

  readonly data = input.required<SurveyData>();
  readonly address = computed(() =>
    this.sanitizer.bypassSecurityTrustResourceUrl(
      surveyAddress(this.data(), this.language() ?? 'ar', this.theme, this.signedIn),
    ),
  );
}
