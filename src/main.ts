import { bootstrapApplication } from '@angular/platform-browser';
import { AppModule } from './app/app.config';
import { AppComponent } from './app/shell/app.component';

// The letters of the first words come while the app still starts. A link to an inner page needs that page's files first.
if (!location.hash) {
  const letters = document.documentElement.lang === 'ar' ? 'اA' : 'A';
  for (const weight of [400, 600]) document.fonts.load(`${weight} 1em 'Velmo Sans'`, letters);
}

bootstrapApplication(AppComponent, AppModule).catch((error) => console.error(error));
