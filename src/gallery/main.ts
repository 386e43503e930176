import { inject, mergeApplicationConfig, provideAppInitializer } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { appConfig } from '../app/app.config';
import { LanguageService } from '../app/shell/language.service';
import { GalleryComponent } from './gallery.component';

const language = provideAppInitializer(() => inject(LanguageService).setDefualtLanguage('ar'));

bootstrapApplication(GalleryComponent, mergeApplicationConfig(appConfig, { providers: [language] })).catch((error) =>
  console.error(error),
);
