import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup } from '@angular/forms';
import { provideTranslateService } from '@ngx-translate/core';
import { Subject } from 'rxjs';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { button, FormField, Model, row, section, text } from '../../forms/form-definition';
import type { FormPage } from './form-page';
import { RowList, RowListConfig } from './row-list';

describe('RowList', () => {
  const dialogs = { showMessage: async () => 'onConfirm' };

  function createList(initial: Model, overrides: Partial<RowListConfig> = {}) {
    TestBed.configureTestingModule({
      providers: [
        provideTranslateService(),
        { provide: CommonService, useValue: { showMessageBar: vi.fn() } },
        { provide: DialogService, useValue: dialogs },
      ],
    });
    const model = signal(initial);
    const names = Object.keys(overrides.columns ?? {});
    const form = new FormGroup(Object.fromEntries(names.map((name) => [name, new FormControl(initial[name])])));
    const fields = [row(names.map((name) => text(name, name)))];
    const page = {
      model,
      form: () => form,
      fields: () => fields,
      rowLists: [],
      initialModel: initial,
      isReadOnly: () => false,
      getOptions: () => undefined,
      focusField: vi.fn(),
      patchModel: (values: Model) => model.update((current) => ({ ...current, ...values })),
    };
    const messages = { incomplete: '', count: '', remove: '' };
    const config = {
      key: 'rows',
      columns: {},
      minRows: 1,
      messages,
      deleteStoredRow: () => new Subject(),
      ...overrides,
    };
    const list = TestBed.runInInjectionContext(() => new RowList(page as unknown as FormPage, config));
    return { list, page };
  }

  const vehicle = { type: 'Bus', number: '7' };

  it.each([
    ['adds a complete row in the input fields to the list on submit', vehicle, [vehicle]],
    ['adds a row to the list on submit if only optional fields are empty', { ...vehicle, colour: ' ' }, [vehicle]],
    ['adds no row on submit if the input fields contain only spaces', { type: ' ' }, []],
    ['adds no row on submit if the list already contains the same row', { ...vehicle, rows: [vehicle] }, [vehicle]],
    ['focuses the empty required field of an incomplete row on submit', { type: 'Bus' }, 'number'],
  ])('%s', (_, values: Model, expected) => {
    const cells = { type: '', number: '', colour: '' };
    const { list, page } = createList(values, { columns: cells, optionalFields: ['colour'] });
    expect(list.validateInputFields()).toBe(Array.isArray(expected));
    expect(list.rows, 'rows after the validation').toEqual(values['rows'] ?? []);
    expect(list.getRowCountErrorKey()).toBe(expected.length ? undefined : '');
    if (Array.isArray(expected)) {
      list.addEnteredRowOnSubmit();
      expect(list.rows).toMatchObject(expected);
      expect(list.hasInputForNewRow).toBe(false);
    } else expect(page.focusField).toHaveBeenCalledExactlyOnceWith(expected);
  });

  it('adds no row while one of its input fields contains rejected input', () => {
    const { list, page } = createList(vehicle, { columns: { type: '', number: '' }, validatedFields: [] });
    page.form().get('number')!.setErrors({ required: true });
    expect(list.validateInputFields()).toBe(true);
    page.form().get('type')!.setErrors({ rejectedInput: true });
    list.addEnteredRow();
    expect([list.validateInputFields(), list.rows]).toEqual([false, []]);
    expect(page.focusField).toHaveBeenLastCalledWith('type');
  });

  it('hides only the input fields for new rows when the list is full', () => {
    const { list } = createList({ rows: [vehicle] }, { columns: { type: '', number: '' }, maxRows: 1 });
    const fields = [
      row([section('title'), text('type', ''), text('number', ''), button('add', ''), text('terms', '')]),
    ];
    list.prepareInputFields(fields);
    const isHidden = (field: FormField) =>
      (field.expressions?.['hide'] as ((formlyField: FormField) => boolean) | undefined)?.({});
    expect(fields[0].fieldGroup!.map((field) => isHidden(field) ?? field.key)).toEqual([
      undefined,
      true,
      false,
      'terms',
    ]);
  });

  it('removes a stored row from the form without deleting it in the back office', async () => {
    const [stored, other, added] = [{ id: 0 }, { id: 'b' }, { id: 0 }] as Model[];
    const { list, page } = createList({ rows: [stored, other] }, { deleteStoredRow: vi.fn() });
    page.patchModel({ rows: [...list.rows, added] });
    await list.removeRowAfterConfirmation(stored);
    expect(list.rows).toEqual([other, added]);
    expect(list.getRemovedRowIds()).toEqual([0]);
    await list.removeRowAfterConfirmation(added);
    expect(list.getRemovedRowIds()).toEqual([0]);
    expect(list.config.deleteStoredRow).not.toHaveBeenCalled();
  });
});
