/*
 * Starts the field gallery with the app's own configuration, then removes the `start` element.
 */
import { bootstrapApplication } from '@angular/platform-browser';
import { AppModule } from '../app/app.config';
import { GalleryComponent } from './gallery.component';

bootstrapApplication(GalleryComponent, AppModule)
  .then(() => document.getElementById('start')?.remove())
  .catch((error) => console.error(error));
