import { provideHttpClient } from '@angular/common/http';
import { bootstrapApplication } from '@angular/platform-browser';
import { provideIonicAngular } from '@ionic/angular';
import { AppComponent } from './app/shell/app.component';

bootstrapApplication(AppComponent, { providers: [provideHttpClient(), provideIonicAngular({})] }).catch((error) =>
  console.error(error),
);
