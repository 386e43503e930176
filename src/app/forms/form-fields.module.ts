import { ReactiveFormsModule } from '@angular/forms';
import { FormComponent } from './form.component';
import { LazyFieldTypesDirective } from './lazy-field-types';

/**
 * Imports for a page with a form. Only lazy-loaded pages may use them, because they add Formly to the chunk of the
 * page.
 */
export const FormFieldsModule = [ReactiveFormsModule, FormComponent, LazyFieldTypesDirective] as const;
