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

/** Shows the survey page of the back office in an iframe. The modal closes with its button, Escape or a tap outside. */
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
    /* Visible above the survey, but after it in the tab order. */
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
  private readonly theme = inject(SettingsService).getSelectedTheme();
  private readonly isSignedIn = !!inject(AuthService).contact.value;
  private readonly language = toSignal(inject(LanguageService).languageSubject);

  protected readonly modals = inject(ModalController);
  protected readonly isLoaded = signal(false);

  readonly data = input.required<SurveyData>();
  readonly surveyUrl = computed(() =>
    this.sanitizer.bypassSecurityTrustResourceUrl(
      getSurveyUrl(this.data(), this.language() ?? 'ar', this.theme, this.isSignedIn),
    ),
  );

  protected onFrameLoad(frame: HTMLIFrameElement) {
    // Each iframe first loads an empty page.
    const isEmptyPage = frame.contentDocument?.URL === 'about:blank';
    if (isEmptyPage) return;
    this.isLoaded.set(true);
    // The document is not accessible if the survey comes from another origin.
    frame.contentDocument?.addEventListener('keydown', ({ key }) => {
      if (key === 'Escape') this.modals.dismiss();
    });
  }
}
