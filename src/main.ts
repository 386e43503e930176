import { bootstrapApplication } from '@angular/platform-browser';
import { AppModule } from './app/app.config';
import { storage } from './app/common/storage';
import { prefersReducedMotion } from './app/device/reduced-motion';
import { AppComponent } from './app/shell/app.component';
import { reportStartError } from './app/shell/chunk-errors';
import { routes } from './app/shell/routes';

const [pageHash] = location.hash.split('?');

// Loads the font before the app starts, unless the first page has its own chunk. In that case, the chunk is more urgent
// than the font.
const isInMainChunk = pageHash === '' || pageHash === '#/sign-in';
if (isInMainChunk) {
  const sampleText = document.documentElement.lang === 'ar' ? 'اA' : 'A';
  for (const weight of [400, 600]) document.fonts.load(`${weight} 1em 'Velmo Sans'`, sampleText);
}

// Loads the chunk of the first page while the app is starting. If the URL names no page, new users start with the
// tutorial.
const isNewUser = (storage.get('tutorial') ?? '0') === '0';
const firstPageHash = pageHash || (isNewUser ? '#/tutorial' : '');
routes.find(({ path }) => firstPageHash === `#/${path}`)?.loadChildren?.();

// Disables the animations of menus, modals and pages, because Ionic runs them in JavaScript, where the CSS media query
// has no effect.
if (prefersReducedMotion()) Object.assign(window, { Ionic: { config: { animated: false } } });

bootstrapApplication(AppComponent, AppModule).catch((error) => {
  console.error(error);
  reportStartError(error);
});
