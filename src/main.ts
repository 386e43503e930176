import { bootstrapApplication } from '@angular/platform-browser';
import { AppModule } from './app/app.config';
import { storage } from './app/common/storage';
import { isStill } from './app/device/motion';
import { AppComponent } from './app/shell/app.component';
import { failStart } from './app/shell/lost-file';
import { routes } from './app/shell/routes';

const [address] = location.hash.split('?');

// The letters of the first words come while the app still starts. A page in files of its own needs those first.
if (['', '#/sign-in'].includes(address)) {
  const letters = document.documentElement.lang === 'ar' ? 'اA' : 'A';
  for (const weight of [400, 600]) document.fonts.load(`${weight} 1em 'Velmo Sans'`, letters);
}

// So does the page that the address names; without one, whoever is new here is led to the tutorial.
const first = address || ((storage.get('tutorial') ?? '0') === '0' ? '#/tutorial' : '');
routes.find(({ path }) => first === `#/${path}`)?.loadChildren?.();

// The menu, the sheets and the pages are moved by the kit's scripts.
if (isStill()) Object.assign(window, { Ionic: { config: { animated: false } } });

bootstrapApplication(AppComponent, AppModule).catch((error) => {
  console.error(error);
  failStart(error);
});
