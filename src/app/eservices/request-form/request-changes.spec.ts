/*
 * Checks how `getUnsavedInput` turns one dropdown value into display text, using a stub page that
 * holds only the members this call reads.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { DocumentsClient } from '../../api/documents';
import { dropdown } from '../../forms/form-definition';
import type { FormPage } from './form-page';
import { RequestChanges } from './request-changes';

describe('RequestChanges', () => {
  it.each([
    ['the label of the selected option', 1, 'Karsa'],
    ['the translated label of a selected record', { value: 1, label: 'كرسا' }, 'Karsa'],
    ['the properties of a selected record if its option has no label', { value: 2, label: 'Orvandel' }, '2 – Orvandel'],
    ['the properties of a record without a name', { latitude: 25, longitude: 55 }, '25 – 55'],
  ])('lists the unsaved input of the user with %s', (_, city, expected) => {
    TestBed.configureTestingModule({
      providers: [provideTranslateService(), { provide: DocumentsClient, useValue: {} }],
    });
    const field = dropdown('city', 'City');
    // Option 2 has no label, so `{ value: 2, label: 'Orvandel' }` matches it, yields no name and
    // falls back to its joined properties.
    field.props!.options = [{ value: 1, label: 'Karsa' }, { value: 2 }];
    // With no initial or prefilled values, `city` counts as user input; empty `rowLists` adds no
    // row texts.
    const page = {
      model: () => ({ city }),
      fields: () => [{ fieldGroup: [field] }],
      initialModel: {},
      prefilledValues: { values: {} },
      rowLists: [],
    };
    // The field initializers of `RequestChanges` call `inject`, which throws outside an injection
    // context.
    const changes = TestBed.runInInjectionContext(() => new RequestChanges(page as unknown as FormPage));
    expect(changes.getUnsavedInput()).toEqual([['City', expected]]);
  });
});
