import { bootstrapApplication } from '@angular/platform-browser';
import { AppModule } from './app/app.config';
import { AppComponent } from './app/shell/app.component';
import { routes } from './app/shell/routes';

// The letters of the first words come while the app still starts. A link to an inner page needs that page's files first.
if (!location.hash) {
  const letters = document.documentElement.lang === 'ar' ? 'اA' : 'A';
  for (const weight of [400, 600]) document.fonts.load(`${weight} 1em 'Velmo Sans'`, letters);
}

// So does the page that the address names.
const [address] = location.hash.split('?');
routes.find(({ path }) => address === `#/${path}`)?.loadChildren?.();

bootstrapApplication(AppComponent, AppModule).catch((error) => console.error(error));
