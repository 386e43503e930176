import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup } from '@angular/forms';
import { provideTranslateService } from '@ngx-translate/core';
import { Subject } from 'rxjs';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { Model, text } from '../../forms/form-definition';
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
    const inputFields = names.map((name) => text(name, name, { required: name !== 'colour' }));
    const page = {
      model,
      form: () => form,
      getField: (fieldKey: string) => inputFields.find(({ key }) => key === fieldKey),
      rowLists: [],
      initialModel: initial,
      mode: () => 'new',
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
    list.createInputFields(inputFields);
    return { list, page };
  }

  const vehicle = { type: 'Bus', number: '7' };

  it.each([
    ['adds a complete row in the input fields to the list on submit', vehicle, [vehicle]],
    ['adds a row on submit if only an optional field is empty', { ...vehicle, colour: ' ' }, [vehicle]],
    ['adds no row on submit if the input fields contain only spaces', { type: ' ' }, []],
    ['does not add an incomplete row on submit, and focuses its empty field', { type: 'Bus' }, 'number'],
  ])('%s', (_, values: Model, expected) => {
    const { list, page } = createList(values, { columns: { type: '', number: '', colour: '' } });
    const isIncomplete = typeof expected === 'string';
    expect(list.addPendingRow()).toBe(!isIncomplete);
    if (isIncomplete) {
      expect(page.focusField).toHaveBeenCalledExactlyOnceWith(expected);
      expect(page.form().get(expected)!.touched, 'The empty field shows its validation error.').toBe(true);
    } else expect(list.rows).toMatchObject(expected);
  });

  it('does not add an invalid row or the same row twice', () => {
    const { list, page } = createList(vehicle, {
      columns: { type: '', number: '' },
      messages: { incomplete: '', count: '', remove: '', duplicate: 'duplicate' },
    });
    page.form().get('number')!.setErrors({ checkIfNumberIsPositive: true });
    expect([list.addEnteredRow(), list.rows]).toEqual([false, []]);
    page.form().get('number')!.setErrors(null);
    expect(list.addEnteredRow()).toBe(true);
    page.patchModel(vehicle);
    expect([list.addEnteredRow(), list.rows.length]).toEqual([false, 1]);
    expect([list.addPendingRow(), list.rows.length], 'the same row does not prevent a submit').toEqual([true, 1]);
    expect(page.model()).toMatchObject({ type: null, number: null });
  });

  it('does not report a missing row after a double tap on "Add"', () => {
    const messages = { incomplete: 'incomplete', count: '', remove: '' };
    const { list, page } = createList(vehicle, { columns: { type: '', number: '' }, messages });
    const { showMessageBar } = TestBed.inject(CommonService);
    list.addEnteredRow();
    list.addEnteredRow();
    expect(showMessageBar).toHaveBeenCalledExactlyOnceWith('forms.validations.itemWasSuccessfulyAdded');
    expect(page.focusField).toHaveBeenLastCalledWith('type');
    expect(list.rows).toMatchObject([vehicle]);
  });

  it('removes a stored row from the form without deleting it in the back office', async () => {
    const [stored, other, added] = [{ id: '0' }, { id: 'b' }, { id: 0 }] as Model[];
    const { list, page } = createList({ rows: [stored, other] }, { deleteStoredRow: vi.fn() });
    page.patchModel({ rows: [...list.rows, added] });
    await list.removeRowAfterConfirmation(stored);
    expect(list.rows).toEqual([other, added]);
    expect(list.getRemovedRowIds()).toEqual(['0']);
    await list.removeRowAfterConfirmation(added);
    expect(list.getRemovedRowIds()).toEqual(['0']);
    expect(list.config.deleteStoredRow).not.toHaveBeenCalled();
  });

  it('never gives an added row the ID of a stored row that the user has removed', async () => {
    const [first, last] = [{ id: 4 }, { id: 5 }] as Model[];
    const { list } = createList({ rows: [first, last], ...vehicle }, { columns: { type: '', number: '' } });
    await list.removeRowAfterConfirmation(last);
    list.addEnteredRow();
    expect(list.rows).toMatchObject([first, vehicle]);
    expect(list.getRemovedRowIds()).toEqual([5]);
  });
});
