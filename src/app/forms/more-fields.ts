import { Directive } from '@angular/core';
import { AbstractControl } from '@angular/forms';
import type { ConfigOption } from '@ngx-formly/core';
import { isMade } from './choice-lists.service';
import type { FormField } from './definition';
import { ButtonFieldComponent } from './fields/button-field.component';
import { CalendarFieldComponent } from './fields/calendar-field.component';
import { CaptionFieldComponent } from './fields/caption-field.component';
import { CheckboxFieldComponent } from './fields/checkbox-field.component';
import { ChoiceFieldComponent } from './fields/choice-field.component';
import { FileDateFieldComponent } from './fields/file-date-field.component';
import { FileFieldComponent } from './fields/file-field.component';
import { GoogleMapFieldComponent } from './fields/google-map-field.component';
import { GroupWrapper } from './fields/group.wrapper';
import { HijriCalendarFieldComponent } from './fields/hijri-calendar-field.component';
import { InputFieldComponent } from './fields/input-field.component';
import { InputMaskFieldComponent } from './fields/input-mask-field.component';
import { InputNumberFieldComponent } from './fields/input-number-field.component';
import { RadioFieldComponent } from './fields/radio-field.component';
import { RepeatSectionComponent } from './fields/repeat-section.component';
import { TemplateFieldComponent } from './fields/template-field.component';
import { TextareaFieldComponent } from './fields/textarea-field.component';
import { MORE_TYPES, wrappers } from './registry';

const atMost = (limit: number) => ({
  [`maxNumberOfCharecters${limit}`]: ({ value }: AbstractControl) => !value || String(value).length <= limit,
});

/** Pages fill the list; the kit only notices a change of what was there from the start. */
const choices = { props: { options: [] } };

/** A request may hold a choice without a value, which is none. */
const isChosen = { required: ({ value }: AbstractControl, { props }: FormField) => !props?.required || isMade(value) };

/** What cannot be taken stands in the field as it was typed. */
const isTaken = {
  refused: ({ value }: AbstractControl, { props }: FormField) => !value || value !== props?.refused?.text,
};

/** What was typed for a choice, and names none, stands below the one that the field holds. */
const isFound = { refused: (_: AbstractControl, { props }: FormField) => !props?.refused };

const types: ConfigOption['types'] = [
  { name: 'input', component: InputFieldComponent, wrappers },
  { name: 'textarea', component: TextareaFieldComponent, wrappers },
  { name: 'inputWithMaxSizeValidation', extends: 'input', defaultOptions: { validators: atMost(250) } },
  { name: 'sentences', extends: 'textarea', defaultOptions: { props: { rows: 1 }, validators: atMost(250) } },
  { name: 'textareaWithMaxSizeValidation', extends: 'textarea', defaultOptions: { validators: atMost(2000) } },
  { name: 'inputNumber', component: InputNumberFieldComponent, wrappers, defaultOptions: { defaultValue: null } },
  { name: 'number', extends: 'inputNumber', defaultOptions: { props: { type: 'number' } } },
  { name: 'inputmask', component: InputMaskFieldComponent, wrappers },

  {
    name: 'picker',
    component: ChoiceFieldComponent,
    wrappers,
    defaultOptions: { ...choices, validators: isFound },
  },
  {
    name: 'dropdown',
    component: ChoiceFieldComponent,
    wrappers,
    defaultOptions: { ...choices, validators: { ...isChosen, ...isFound } },
  },
  { name: 'calendar', component: CalendarFieldComponent, wrappers, defaultOptions: { validators: isTaken } },
  { name: 'hijriCalendar', component: HijriCalendarFieldComponent, wrappers, defaultOptions: { validators: isTaken } },
  { name: 'checkbox', component: CheckboxFieldComponent, wrappers, defaultOptions: { props: { hideLabel: true } } },
  { name: 'radiobtn', component: RadioFieldComponent, wrappers, defaultOptions: { defaultValue: null, ...choices } },
  { name: 'radio', extends: 'radiobtn' },

  { name: 'file', component: FileFieldComponent, wrappers, defaultOptions: { defaultValue: [] } },
  { name: 'fileDate', component: FileDateFieldComponent, wrappers, defaultOptions: { defaultValue: [] } },
  { name: 'googlemap', component: GoogleMapFieldComponent, wrappers, defaultOptions: { defaultValue: [] } },

  { name: 'repeat', component: RepeatSectionComponent },
  { name: 'caption', component: CaptionFieldComponent },
  { name: 'button', component: ButtonFieldComponent },
  { name: 'template', component: TemplateFieldComponent },
];

export const moreFields = {
  provide: MORE_TYPES,
  useValue: { types, wrappers: [{ name: 'group', component: GroupWrapper }] },
};

/** Brings the field types without which the sign-in comes with the app. */
// eslint-disable-next-line @angular-eslint/directive-selector -- it belongs to every form
@Directive({ selector: 'app-form, app-account-form', providers: [moreFields] })
export class MoreFieldsDirective {}
