import { inject, mergeApplicationConfig, provideAppInitializer } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { AppModule } from '../app/app.config';
import { LanguageService } from '../app/shell/language.service';
import { GalleryComponent } from './gallery.component';

const language = provideAppInitializer(() => inject(LanguageService).setDefualtLanguage('ar'));

bootstrapApplication(GalleryComponent, mergeApplicationConfig(AppModule, { providers: [language] })).catch((error) =>
  console.error(error),
);
