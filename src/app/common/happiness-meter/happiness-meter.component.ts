/*
 * Loads a survey page in an iframe and covers the wait with a skeleton. The URL is computed from
 * the input data, the language, the theme and the sign-in state. The iframe has no height until
 * its first load event for a real page sets `isLoaded`, which also removes the skeleton. The close
 * button and the Escape key both dismiss the modal.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { DomSanitizer } from '@angular/platform-browser';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { AuthService } from '../auth/auth.service';
import { LanguageService } from '../language.service';
import { SkeletonLoaderComponent } from '../page/skeleton-loader.component';
import { SettingsService } from '../settings.service';
import { getSurveyUrl, SurveyData } from './survey-url';

/** Shows the satisfaction survey of the back office in an iframe. */
@Component({
  selector: 'app-happiness-meter',
  imports: [IonButton, IonIcon, SkeletonLoaderComponent, TranslatePipe],
  template: `
    @if (!isLoaded()) {
      <app-skeleton-loader type="information" />
    }
    <iframe
      #frame
      [class.loaded]="isLoaded()"
      [src]="surveyUrl()"
      [title]="'header.happinessMeter.label' | translate"
      (load)="onFrameLoad(frame)"
    ></iframe>
    <ion-button fill="clear" [attr.aria-label]="'identity.close.title' | translate" (click)="modals.dismiss()">
      <ion-icon slot="icon-only" name="close" aria-hidden="true" />
    </ion-button>
  `,
  styles: `
    /* The close button is visible above the survey, but comes after it in the tab order. */
    ion-button {
      order: -1;
      align-self: flex-end;
    }
    iframe {
      height: 0;
      border: 0;
    }
    .loaded {
      flex: 1;
    }
  `,
})
export class HappinessMeterComponent {
  private readonly sanitizer = inject(DomSanitizer);
  /**
   * The theme and the sign-in state are read once as plain values, so a later change of either
   * does not rebuild the URL and reload the survey. The language is a signal and does.
   */
  private readonly theme = inject(SettingsService).getSelectedTheme();
  private readonly isSignedIn = !!inject(AuthService).contact.value;
  private readonly language = toSignal(inject(LanguageService).languageSubject);

  protected readonly modals = inject(ModalController);
  protected readonly isLoaded = signal(false);

  readonly data = input.required<SurveyData>();
  /**
   * Angular refuses a plain string as the `src` of an iframe, hence the bypass. Arabic fills in
   * while the language is null.
   */
  readonly surveyUrl = computed(() =>
    this.sanitizer.bypassSecurityTrustResourceUrl(
      getSurveyUrl(this.data(), this.language() ?? 'ar', this.theme, this.isSignedIn),
    ),
  );

  protected onFrameLoad(frame: HTMLIFrameElement) {
    // An iframe loads an empty page before it loads the survey.
    const isEmptyPage = frame.contentDocument?.URL === 'about:blank';
    // For a survey from another origin, `contentDocument` is null. The comparison is then false,
    // so the survey still counts as loaded.
    if (isEmptyPage) return;
    this.isLoaded.set(true);
    // Escape must also close the survey while the focus is inside the iframe. This only works if the survey has the
    // same origin as the app.
    frame.contentDocument?.addEventListener('keydown', ({ key }) => {
      if (key === 'Escape') this.modals.dismiss();
    });
  }
}
