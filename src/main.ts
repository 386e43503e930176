import { bootstrapApplication } from '@angular/platform-browser';
import { AppModule } from './app/app.config';
import { storage } from './app/common/storage';
import { AppComponent } from './app/shell/app.component';
import { routes } from './app/shell/routes';
import { showStartError } from './app/shell/start-error';

/** Loads the chunk of the first page while the app is starting. New users start with the tutorial. */
function preloadFirstPage() {
  const [urlPath] = location.hash.slice(2).split('?');
  const isNewUser = (storage.get('tutorial') ?? '0') === '0';
  const firstPath = urlPath || (isNewUser ? 'tutorial' : 'home');
  routes.find(({ path }) => path === firstPath)?.loadChildren?.();
}

preloadFirstPage();
bootstrapApplication(AppComponent, AppModule).catch((error) => {
  console.error(error);
  showStartError();
});
