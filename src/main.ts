import { bootstrapApplication } from '@angular/platform-browser';
import { AppModule } from './app/app.config';
import { storage } from './app/common/storage';
import { prefersReducedMotion } from './app/device/reduced-motion';
import { AppComponent } from './app/shell/app.component';
import { reportStartError } from './app/shell/chunk-errors';
import { routes } from './app/shell/routes';

const [pageHash] = location.hash.split('?');

// Loads the font while the app is still starting. Not if the URL names a page with its own chunk, because that is more
// urgent.
const isInMainChunk = pageHash === '' || pageHash === '#/sign-in';
if (isInMainChunk) {
  const sampleText = document.documentElement.lang === 'ar' ? 'اA' : 'A';
  for (const weight of [400, 600]) document.fonts.load(`${weight} 1em 'Velmo Sans'`, sampleText);
}

// Loads the chunk of the first page at the same time. Without a URL, new users start with the tutorial.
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
