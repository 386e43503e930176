import { ReactiveFormsModule } from '@angular/forms';
import { FormComponent } from './form.component';
import { LazyFieldTypesDirective } from './lazy-field-types';

/** What a page imports to draw forms. It brings the forms engine with it, so only pages that load lazily may. */
export const FormFieldsModule = [ReactiveFormsModule, FormComponent, LazyFieldTypesDirective] as const;
