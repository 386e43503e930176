import { bootstrapApplication } from '@angular/platform-browser';
import { AppModule } from './app/app.config';
import { storage } from './app/common/storage';
import { AppComponent } from './app/shell/app.component';
import { routes } from './app/shell/routes';
import { showStartError } from './app/shell/start-error';

/** Matches punctuation marks and direction marks at the end of a URL. Browsers encode the Arabic ones. */
const TRAILING_PUNCTUATION = /(?:[.,;:!?]|%D8%(?:8C|9B|9F)|%E2%80%8[EF])+$/;

/** Removes the punctuation after a link, because e-mail and chat apps treat it as a part of the URL. */
function removeTrailingPunctuation() {
  const url = location.href.replace(TRAILING_PUNCTUATION, '');
  history.replaceState(history.state, '', url);
}

/** Loads the chunk of the first page while the app is starting. New users start with the tutorial. */
function preloadFirstPage() {
  const [urlPath] = location.hash.slice(2).split('?');
  const isNewUser = (storage.get('tutorial') ?? '0') === '0';
  const firstPath = urlPath || (isNewUser ? 'tutorial' : 'home');
  routes.find(({ path }) => path === firstPath)?.loadChildren?.();
}

removeTrailingPunctuation();
preloadFirstPage();
bootstrapApplication(AppComponent, AppModule).catch((error) => {
  console.error(error);
  showStartError();
});
