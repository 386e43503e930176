/*
 * Derives the page's language state from a stream and uses it to switch language and to build the
 * contact address. LanguageService emits the current language, a signal mirrors it, and isArabic
 * is computed from that signal, so the toggle and the contact link agree. External pages open
 * through CommonService with addresses from the settings.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { RouterLink, Routes } from '@angular/router';
import { IonContent, IonIcon, IonRouterLinkWithHref } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { CommonService } from '../../common/common.service';
import { LanguageService } from '../../common/language.service';
import { settings } from '../../settings';
import { PatternComponent } from '../frame/pattern.component';

const { website, socialMedia } = settings;

/** Start page of the Ramadan section, with links to its pages and back to the main app. */
@Component({
  selector: 'app-landing-page',
  imports: [IonContent, IonIcon, IonRouterLinkWithHref, PatternComponent, RouterLink, TranslatePipe],
  templateUrl: './landing-page.page.html',
  styleUrl: './landing-page.page.css',
})
export class LandingPagePage {
  private readonly commonService = inject(CommonService);
  private readonly language = inject(LanguageService);

  /**
   * Stays undefined until languageSubject delivers a value, because toSignal gets no initial value
   * here. isArabic is false during that time, just as for any language other than 'ar'.
   */
  private readonly currentLang = toSignal(this.language.languageSubject);
  readonly isArabic = computed(() => this.currentLang() === 'ar');

  /**
   * Each url must equal a path in ramadan.routes.ts, including the spelling 'events-catagories'. A
   * rename has to happen in both places.
   */
  readonly services = [
    { name: 'events', url: 'events-catagories', picture: 'events', tint: '#e0e6f3' },
    { name: 'prayer', url: 'prayer-time', picture: 'prayer-time', tint: '#f9e2c6' },
    { name: 'media', url: 'media', picture: 'media', tint: '#fcdad5' },
    { name: 'karsaReciter', url: 'reciter-category', picture: 'reciters', tint: '#f9e2c6' },
  ];

  readonly isPhone = this.commonService.isPhone();
  /**
   * Inside the open functions, socialMedia without "this" is the constant from the settings, not
   * this field of the same name.
   */
  readonly socialMedia = [
    {
      icon: 'logo-x',
      label: 'footer.twitter.title',
      open: () => this.commonService.openInAppBrowser(socialMedia.twitter),
    },
    {
      icon: 'logo-facebook',
      label: 'footer.facebook.title',
      open: () => this.commonService.openInAppBrowserInSystem(socialMedia.facebook),
    },
    {
      icon: 'logo-instagram',
      label: 'footer.instagram.title',
      open: () => this.commonService.openInAppBrowserInSystem(socialMedia.instagram),
    },
  ];

  /**
   * Toggles between two languages: 'ar' becomes 'en', and everything else becomes 'ar'.
   */
  changeLang() {
    this.language.setLang(this.isArabic() ? 'en' : 'ar');
  }

  openContactPage() {
    const language = this.isArabic() ? 'ar' : 'en';
    // The website setting ends with a slash, so Arabic gives the website address followed by
    // "ar/contact-us". If the setting is empty, it is passed on unchanged instead of becoming a
    // relative path.
    this.commonService.openInAppBrowser(website && `${website}${language}/contact-us`);
  }

  backToMainApp() {
    this.commonService.openRatingModel();
  }
}

export const LandingPagePageModule: Routes = [{ path: '', component: LandingPagePage }];
