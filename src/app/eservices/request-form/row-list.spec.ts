import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup } from '@angular/forms';
import { provideTranslateService } from '@ngx-translate/core';
import { Subject } from 'rxjs';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { button, FormField, Model, row, section, text } from '../../forms/definition';
import type { FormPage } from './form-page';
import { RowList, RowListDeclaration } from './row-list';

describe('RowList', () => {
  const dialogs = { message: async () => 'onConfirm' };

  function listOf(initial: Model, declaration: Partial<RowListDeclaration> = {}) {
    TestBed.configureTestingModule({
      providers: [
        provideTranslateService(),
        { provide: CommonService, useValue: { showMessageBar: vi.fn() } },
        { provide: DialogService, useValue: dialogs },
      ],
    });
    const model = signal(initial);
    const names = Object.keys(declaration.cells ?? {});
    const form = new FormGroup(Object.fromEntries(names.map((name) => [name, new FormControl(initial[name])])));
    const fields = [row(names.map((name) => text(name, name)))];
    const page = {
      model,
      form: () => form,
      fields: () => fields,
      rowLists: [],
      drawn: initial,
      isLocked: () => false,
      choicesOf: () => undefined,
      leadTo: vi.fn(),
      fill: (values: Model) => model.update((former) => ({ ...former, ...values })),
    };
    const texts = { incomplete: '', count: '', remove: '' };
    const whole = { key: 'rows', cells: {}, least: 1, texts, delete: () => new Subject(), ...declaration };
    const list = TestBed.runInInjectionContext(() => new RowList(page as unknown as FormPage, whole));
    return { list, page };
  }

  const vehicle = { type: 'Bus', number: '7' };

  it.each([
    ['takes along what has been typed', vehicle, [vehicle]],
    ['takes a row along that lacks only what may be missing', { ...vehicle, colour: ' ' }, [vehicle]],
    ['goes on without a row that nobody has begun', { type: ' ' }, []],
    ['takes no row twice', { ...vehicle, rows: [vehicle] }, [vehicle]],
    ['leads to what a row lacks', { type: 'Bus' }, 'number'],
  ])('%s', (_, held: Model, expected) => {
    const cells = { type: '', number: '', colour: '' };
    const { list, page } = listOf(held, { cells, optional: ['colour'] });
    expect(list.isWhole()).toBe(Array.isArray(expected));
    expect(list.rows, 'It stays where it was typed.').toEqual(held['rows'] ?? []);
    expect(list.objection()).toBe(expected.length ? undefined : '');
    if (Array.isArray(expected)) {
      list.settle();
      expect(list.rows).toMatchObject(expected);
      expect(list.isBegun).toBe(false);
    } else expect(page.leadTo).toHaveBeenCalledExactlyOnceWith(expected);
  });

  it('adds no row, and sends none, while a field says that it cannot take what was typed', () => {
    const { list, page } = listOf(vehicle, { cells: { type: '', number: '' }, checked: [] });
    page.form().get('number')!.setErrors({ required: true });
    expect(list.isWhole()).toBe(true);
    page.form().get('type')!.setErrors({ refused: true });
    list.add();
    expect([list.isWhole(), list.rows]).toEqual([false, []]);
    expect(page.leadTo).toHaveBeenLastCalledWith('type');
  });

  it('closes the fields of a full list, and nothing else that stands in their row', () => {
    const { list } = listOf({ rows: [vehicle] }, { cells: { type: '', number: '' }, most: 1 });
    const fields = [
      row([section('title'), text('type', ''), text('number', ''), button('add', ''), text('terms', '')]),
    ];
    list.require(fields);
    const closes = (field: FormField) =>
      (field.expressions?.['hide'] as ((of: FormField) => boolean) | undefined)?.({});
    expect(fields[0].fieldGroup!.map((field) => closes(field) ?? field.key)).toEqual([undefined, true, false, 'terms']);
  });

  it('tells which of the stored rows have been taken out, and deletes none of them itself', async () => {
    const [stored, other, added] = [{ id: 0 }, { id: 'b' }, { id: 0 }] as Model[];
    const { list, page } = listOf({ rows: [stored, other] }, { delete: vi.fn() });
    page.fill({ rows: [...list.rows, added] });
    await list.remove(stored);
    expect(list.rows).toEqual([other, added]);
    expect(list.takenOut()).toEqual([0]);
    await list.remove(added);
    expect(list.takenOut()).toEqual([0]);
    expect(list.declaration.delete).not.toHaveBeenCalled();
  });
});
