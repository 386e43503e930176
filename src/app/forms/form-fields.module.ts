import { ReactiveFormsModule } from '@angular/forms';
import { FormComponent } from './form.component';
import { MoreFieldsDirective } from './more-fields';

/** What a page imports to draw forms. It brings the forms engine with it, so only pages that load lazily may. */
export const FormFieldsModule = [ReactiveFormsModule, FormComponent, MoreFieldsDirective] as const;
