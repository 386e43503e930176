import { TestBed } from '@angular/core/testing';
import { FormGroup } from '@angular/forms';
import { provideTranslateService } from '@ngx-translate/core';
import { OptionItem } from '../../api/shared';
import { dropdown, DropdownOptions, Model } from '../form-definition';
import { FormComponent } from '../form.component';
import { lazyFieldTypes } from '../lazy-field-types';
import { ReloadResult } from '../option-lists.service';
import { SheetsService } from '../sheets/sheets.service';

const names = ['Jamaica', 'Japan', 'Jordan', 'Niger', 'Nigeria', 'South Korea', 'الهند', 'سوريا', 'سورينام', 'بلد ١٠'];
const options = names.map((label, value) => new OptionItem({ label, value }));

describe('Select field with a keyboard', () => {
  const renderField = async (
    selectedLabel?: string,
    reloadOptions?: () => Promise<ReloadResult>,
    more: DropdownOptions = {},
  ) => {
    const sheets = {
      provide: SheetsService,
      useValue: { ignoreAfterNavigation: async () => true, openSelectModal: async () => undefined },
    };
    TestBed.configureTestingModule({ providers: [provideTranslateService(), lazyFieldTypes, sheets] });
    const fixture = TestBed.createComponent(FormComponent);
    const form = new FormGroup({});
    const model = { country: options.find(({ label }) => label === selectedLabel) };
    const field = dropdown('country', 'Country', { options, ...more });
    Object.assign(field.props!, { reloadOptions });
    const inputs = { form, model, fields: [field] };
    for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
    fixture.autoDetectChanges();
    await fixture.whenStable();
    const page: HTMLElement = fixture.nativeElement;
    const select = page.querySelector('select')!;
    const onInput = vi.fn();
    page.addEventListener('input', onInput);
    return {
      form,
      onInput,
      isRejected: () => form.get('country')!.hasError('rejectedInput'),
      props: field.props!,
      fill: (values: Model) => {
        fixture.componentRef.setInput('model', { ...fixture.componentInstance.model(), ...values });
        return fixture.whenStable();
      },
      select,
      visibleLabel: () => select.selectedOptions[0].text,
      selectedLabel: () => model.country?.label,
      errorMessage: () => page.querySelector('formly-validation-message')?.textContent,
      /** Sends keydown events with a pause in milliseconds between them. */
      pressKeys: (keys: string[], pause = 90) => {
        for (const key of keys) {
          const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true });
          Object.defineProperty(event, 'timeStamp', { value: (now += pause) });
          select.dispatchEvent(event);
        }
      },
      /** Changes the selection as browsers do after an arrow key. */
      moveSelection: (by: number) => {
        select.selectedIndex += by;
        for (const type of ['input', 'change']) select.dispatchEvent(new Event(type, { bubbles: true }));
      },
      blur: async () => {
        select.dispatchEvent(new Event('blur'));
        await fixture.whenStable();
      },
    };
  };
  let now = 0;

  it.each([
    ['jordan', 'Jordan'],
    ['jo ', 'Jordan'],
    ['هند', 'الهند'],
    ['الهند', 'الهند'],
    ['Niger', 'Niger'],
    ['سوريا', 'سوريا'],
    ['j', 'Jamaica'],
    ['jj', 'Japan'],
    ['jjjj', 'Jamaica'],
    ['jakarta'],
    ['سوري'],
    ['ja'],
    ['jo1'],
  ])('finds for the typed text %o the option %o, even if the user types slowly', async (text, choice?: string) => {
    for (const pause of [90, 2000]) {
      const list = await renderField('South Korea');
      list.pressKeys([...text], pause);
      await list.blur();
      expect([list.selectedLabel(), list.form.valid]).toEqual([choice ?? 'South Korea', !!choice]);
      expect(list.visibleLabel()).toBe(list.selectedLabel());
      if (!choice) expect(list.errorMessage()).toBe(`${text} – forms.validations.chooseFromList`);
      TestBed.resetTestingModule();
    }
  });

  it('keeps its value when a single key matches no option', async () => {
    const list = await renderField('Jordan');
    list.pressKeys(['h', 'Backspace', 'h', 'h', 'Shift', 'Control']);
    for (const key of ['b', '1', '-', 'لا']) list.pressKeys([key], 2000);
    await list.blur();
    expect([list.selectedLabel(), list.form.valid]).toEqual(['Jordan', true]);
    expect(list.onInput).not.toHaveBeenCalled();
  });

  it('loads missing options again when the user types after a failed API call', async () => {
    const reloadOptions = vi.fn().mockResolvedValue('failed');
    const list = await renderField(undefined, reloadOptions);
    list.pressKeys([...'jap']);
    await list.blur();
    list.pressKeys([...'jor']);
    await list.blur();
    expect(reloadOptions).toHaveBeenCalledTimes(2);
  });

  it('shows the matching option while the user types and a validation error if no option matches', async () => {
    const list = await renderField();
    list.pressKeys([...'ni']);
    expect(list.visibleLabel()).toBe('Niger');
    list.pressKeys([...'x']);
    expect(list.visibleLabel()).toBe('forms.placeholders.select');
    await list.blur();
    expect(list.errorMessage()).toContain('nix');
    list.pressKeys([...'jap']);
    await list.blur();
    expect([list.selectedLabel(), list.form.valid]).toEqual(['Japan', true]);

    list.pressKeys([...'nix']);
    await list.blur();
    expect([list.selectedLabel(), list.form.valid]).toEqual(['Japan', false]);
    // The user moves through the options and returns to the current one.
    list.pressKeys(['ArrowDown']);
    list.moveSelection(1);
    list.pressKeys(['ArrowUp']);
    list.moveSelection(-1);
    await list.blur();
    expect([list.selectedLabel(), list.form.valid]).toEqual(['Japan', true]);
  });

  describe('after typing an unknown option name', () => {
    const renderWithRejectedInput = async (more?: DropdownOptions) => {
      const list = await renderField('Jordan', undefined, more);
      list.pressKeys([...'nix']);
      await list.blur();
      expect(list.isRejected()).toBe(true);
      return list;
    };
    const withNewLabels = (all: OptionItem[]) =>
      all.map(({ value }) => new OptionItem({ label: `${value}.`, value: String(value) })).reverse();

    it.each<[string, boolean, (list: Awaited<ReturnType<typeof renderWithRejectedInput>>) => unknown]>([
      ['clears the error when the value changes', true, ({ fill }) => fill({ country: options[0] })],
      ['clears the error when the value is cleared', true, ({ fill }) => fill({ country: undefined })],
      [
        'clears the error when the options change',
        true,
        ({ props, fill }) => ((props.options = options.slice(1)), fill({})),
      ],
      [
        'keeps the error when the page sets the same value in a new model',
        false,
        ({ fill }) => fill({ country: withNewLabels(options).at(-3) }),
      ],
      [
        'keeps the error when only the labels change with the language',
        false,
        ({ props, fill }) => ((props.options = withNewLabels(options)), fill({})),
      ],
      [
        'clears the error when the field is hidden',
        true,
        async ({ fill }) => (await fill({ city: 1 }), await fill({ city: 0 })),
      ],
    ])('%s', async (_, isErrorGone, change) => {
      const list = await renderWithRejectedInput({ hide: (_, { city }) => !!city });
      await change(list);
      expect(list.isRejected()).toBe(!isErrorGone);
    });

    it.each([false, true])(
      'clears the error when the user closes a long list without a selection, unless the field is required: required = %s',
      async (required) => {
        const list = await renderWithRejectedInput({ required, options: [options, options, options].flat() });
        list.select.dispatchEvent(new MouseEvent('mousedown'));
        await list.blur();
        expect(list.isRejected()).toBe(required);
      },
    );
  });
});
