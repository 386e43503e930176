import { bootstrapApplication } from '@angular/platform-browser';
import { AppModule } from './app/app.config';
import { storage } from './app/common/storage';
import { prefersReducedMotion } from './app/device/reduced-motion';
import { AppComponent } from './app/shell/app.component';
import { reportStartError } from './app/shell/chunk-errors';
import { routes } from './app/shell/routes';

const [pageHash] = location.hash.split('?');

// The letters of the first words come while the app still starts. A page in files of its own needs those first.
if (['', '#/sign-in'].includes(pageHash)) {
  const sampleText = document.documentElement.lang === 'ar' ? 'اA' : 'A';
  for (const weight of [400, 600]) document.fonts.load(`${weight} 1em 'Velmo Sans'`, sampleText);
}

// So does the page that the address names; without one, whoever is new here is led to the tutorial.
const firstPageHash = pageHash || ((storage.get('tutorial') ?? '0') === '0' ? '#/tutorial' : '');
routes.find(({ path }) => firstPageHash === `#/${path}`)?.loadChildren?.();

// The menu, the sheets and the pages are moved by the kit's scripts.
if (prefersReducedMotion()) Object.assign(window, { Ionic: { config: { animated: false } } });

bootstrapApplication(AppComponent, AppModule).catch((error) => {
  console.error(error);
  reportStartError(error);
});
