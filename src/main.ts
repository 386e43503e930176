import { bootstrapApplication } from '@angular/platform-browser';
import { AppModule } from './app/app.config';
import { AppComponent } from './app/shell/app.component';

bootstrapApplication(AppComponent, AppModule).catch((error) => console.error(error));
