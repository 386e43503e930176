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

describe('A closed list', () => {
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
      /** Each letter comes so many milliseconds after the one before. */
      pressKeys: (keys: string[], pause = 90) => {
        for (const key of keys) {
          const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true });
          Object.defineProperty(event, 'timeStamp', { value: (now += pause) });
          select.dispatchEvent(event);
        }
      },
      /** As a browser does behind an arrow. */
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
  ])('takes for %o the choice %o, however late its letters come', async (text, choice?: string) => {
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

  it('stays as it is at a key that leads nowhere', async () => {
    const list = await renderField('Jordan');
    list.pressKeys(['h', 'Backspace', 'h', 'h', 'Shift', 'Control']);
    for (const key of ['b', '1', '-', 'لا']) list.pressKeys([key], 2000);
    await list.blur();
    expect([list.selectedLabel(), list.form.valid]).toEqual(['Jordan', true]);
    expect(list.onInput).not.toHaveBeenCalled();
  });

  it('asks again for choices that could not be read as soon as somebody types once more', async () => {
    const reloadOptions = vi.fn().mockResolvedValue('failed');
    const list = await renderField(undefined, reloadOptions);
    list.pressKeys([...'jap']);
    await list.blur();
    list.pressKeys([...'jor']);
    await list.blur();
    expect(reloadOptions).toHaveBeenCalledTimes(2);
  });

  it('shows what is meant, and asks for another choice where there is none', async () => {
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
    // he has looked what there is, and leaves it so
    list.pressKeys(['ArrowDown']);
    list.moveSelection(1);
    list.pressKeys(['ArrowUp']);
    list.moveSelection(-1);
    await list.blur();
    expect([list.selectedLabel(), list.form.valid]).toEqual(['Japan', true]);
  });

  describe('has refused something, which', () => {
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
      ['ends with another value', true, ({ fill }) => fill({ country: options[0] })],
      ['ends with the value', true, ({ fill }) => fill({ country: undefined })],
      ['ends with other choices', true, ({ props, fill }) => ((props.options = options.slice(1)), fill({}))],
      ['stays in a new model', false, ({ fill }) => fill({ country: withNewLabels(options).at(-3) })],
      ['stays in another language', false, ({ props, fill }) => ((props.options = withNewLabels(options)), fill({}))],
      [
        'ends with a field that was hidden',
        true,
        async ({ fill }) => (await fill({ city: 1 }), await fill({ city: 0 })),
      ],
    ])('%s', async (_, isErrorGone, change) => {
      const list = await renderWithRejectedInput({ hide: (_, { city }) => !!city });
      await change(list);
      expect(list.isRejected()).toBe(!isErrorGone);
    });

    it.each([false, true])(
      'ends when a long list is left without a choice, if it need not be made: %s',
      async (required) => {
        const list = await renderWithRejectedInput({ required, options: [options, options, options].flat() });
        list.select.dispatchEvent(new MouseEvent('mousedown'));
        await list.blur();
        expect(list.isRejected()).toBe(required);
      },
    );
  });
});
