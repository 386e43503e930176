/*
 * Connects the controls for language, theme and font size to the services that carry out the
 * changes. The signals mirror the state of the services for the template; they are refreshed on
 * each entry to the page and after each change made here.
 */
import { Component, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Routes } from '@angular/router';
import { IonContent, IonHeader, IonIcon, IonRange, IonToggle } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { HeaderWithBackarrowComponent } from '../../common/chrome/header-with-backarrow.component';
import { CommonService } from '../../common/common.service';
import { LanguageService } from '../../common/language.service';
import { SettingsService } from '../../common/settings.service';

/** Page on which users change the language, the theme and the font size. Changes apply immediately. */
@Component({
  selector: 'app-settings',
  imports: [HeaderWithBackarrowComponent, IonContent, IonHeader, IonIcon, IonRange, IonToggle, TranslatePipe],
  templateUrl: './settings.page.html',
  styleUrl: './settings.page.css',
})
export class SettingsPage {
  private readonly commonService = inject(CommonService);
  private readonly language = inject(LanguageService);
  private readonly settings = inject(SettingsService);

  readonly isPhone = this.commonService.isPhone();
  /**
   * The index is the position of the slider: 0 is small, 1 is normal and 2 is larg. The strings
   * are also compared with the stored font size, so renaming one would make a value stored earlier
   * unrecognizable.
   */
  readonly fortSizeSet = ['small', 'normal', 'larg'];
  readonly currentLang = toSignal(this.language.languageSubject);
  readonly fontSize = signal(1);
  readonly themeSystemToggle = signal(true);
  /** Whether the dark theme is on. */
  readonly checked = signal(false);

  ionViewWillEnter() {
    // Without a stored size, 'normal' gives position 1. A stored value that is not in the list
    // would give -1.
    this.fontSize.set(this.fortSizeSet.indexOf(this.commonService.getLocalStorage('font') ?? 'normal'));
    this.themeSystemToggle.set(this.settings.followsSystemTheme);
    this.checked.set(this.settings.getSelectedTheme() === 'blackTheme');
  }

  changeLang() {
    this.language.setLang(this.language.getCurrentLang() === 'ar' ? 'en' : 'ar');
  }

  /** Stores whether the app follows the theme of the device, and applies the resulting theme. */
  readSystemTheme(usesSystemTheme: boolean) {
    this.themeSystemToggle.set(usesSystemTheme);
    this.settings.setFollowsSystemTheme(usesSystemTheme);
    // Read after the service has been updated, because following the device can change which theme
    // is selected.
    this.checked.set(this.settings.getSelectedTheme() === 'blackTheme');
  }

  changeTheme() {
    this.settings.toggleTheme();
    // Asks the service for the result instead of inverting the signal, so the switch cannot drift
    // from the actual theme.
    this.checked.set(this.settings.getSelectedTheme() === 'blackTheme');
  }

  onFontSizeChange(sliderPosition: number) {
    this.fontSize.set(sliderPosition);
    // Translates the position back into a name: position 2 passes 'larg' to the service.
    this.settings.changeFontSize(this.fortSizeSet[sliderPosition]);
  }
}

export const SettingsPageModule: Routes = [{ path: '', component: SettingsPage }];
