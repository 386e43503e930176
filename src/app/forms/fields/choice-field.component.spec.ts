/*
 * Tests the choice field where it shows the browser's own select element. `open` renders a form
 * with one such field and returns helpers that type, move and leave like a user, and others that
 * read what the box shows, what the model holds and whether the form is valid. Typed text is only
 * shown at first: it is taken or refused when the box is left, so the tests call `leave` before
 * they check the model.
 */
import { TestBed } from '@angular/core/testing';
import { FormGroup } from '@angular/forms';
import { provideTranslateService } from '@ngx-translate/core';
import { OptionItem } from '../../api/shared';
import { ListOptions, Model, pickList } from '../definition';
import { FormComponent } from '../form.component';
import { moreFields } from '../more-fields';
import { SheetsService } from '../sheets/sheets.service';

/**
 * Several names share a beginning, and "Niger" is also the beginning of "Nigeria", so a full name
 * has to win over a longer one.
 */
const names = ['Jamaica', 'Japan', 'Jordan', 'Niger', 'Nigeria', 'South Korea', 'الهند', 'سوريا', 'سورينام', 'بلد ١٠'];
/**
 * The values are the indexes, so "Jamaica" has the value 0, which must still count as a choice.
 */
const options = names.map((label, value) => new OptionItem({ label, value }));

describe('A closed list', () => {
  const open = async (held?: string, again?: () => Promise<unknown>, more: ListOptions = {}) => {
    // The sheet closes at once without a choice.
    const sheets = {
      provide: SheetsService,
      useValue: { whileHere: async () => true, chooseItems: async () => undefined },
    };
    TestBed.configureTestingModule({ providers: [provideTranslateService(), moreFields, sheets] });
    const fixture = TestBed.createComponent(FormComponent);
    const form = new FormGroup({});
    const model = { country: options.find(({ label }) => label === held) };
    const field = pickList('country', 'Country', { options, ...more });
    // While `again` is set, the field treats its choices as missing.
    Object.assign(field.props!, { again });
    const inputs = { form, model, fields: [field] };
    for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
    fixture.autoDetectChanges();
    await fixture.whenStable();
    const page: HTMLElement = fixture.nativeElement;
    const box = page.querySelector('select')!;
    const heard = vi.fn();
    page.addEventListener('input', heard);
    return {
      form,
      heard,
      isRefused: () => form.get('country')!.hasError('refused'),
      props: field.props!,
      // Passes a new model object, since an input signal ignores the same one. `held` keeps
      // reading the first model.
      fill: (values: Model) => {
        fixture.componentRef.setInput('model', { ...fixture.componentInstance.model(), ...values });
        return fixture.whenStable();
      },
      box,
      shown: () => box.selectedOptions[0].text,
      held: () => model.country?.label,
      told: () => page.querySelector('formly-validation-message')?.textContent,
      /** Each letter comes so many milliseconds after the one before. */
      press: (keys: string[], pause = 90) => {
        for (const key of keys) {
          const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true });
          // The time stamp of an event is read-only, so an own property covers it.
          Object.defineProperty(event, 'timeStamp', { value: (now += pause) });
          box.dispatchEvent(event);
        }
      },
      /** As a browser does behind an arrow. */
      move: (by: number) => {
        // Key events made by a script do not move the selection, so it is moved here.
        box.selectedIndex += by;
        for (const type of ['input', 'change']) box.dispatchEvent(new Event(type, { bubbles: true }));
      },
      leave: async () => {
        box.dispatchEvent(new Event('blur'));
        await fixture.whenStable();
      },
    };
  };
  // Runs on through all tests, so that time never goes backwards.
  let now = 0;

  // Starting from "South Korea", "jjjj" passes Jamaica, Japan and Jordan and comes round to
  // Jamaica. "ja" fits two names and "jakarta" none, so both are refused.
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
    // Slow letters must still add up to one name.
    for (const pause of [90, 2000]) {
      const list = await open('South Korea');
      list.press([...text], pause);
      await list.leave();
      expect([list.held(), list.form.valid]).toEqual([choice ?? 'South Korea', !!choice]);
      expect(list.shown()).toBe(list.held());
      if (!choice) expect(list.told()).toBe(`${text} – forms.validations.chooseFromList`);
      // The test bed cannot be configured again for the second pause without a reset.
      TestBed.resetTestingModule();
    }
  });

  it('stays as it is at a key that leads nowhere', async () => {
    const list = await open('Jordan');
    list.press(['h', 'Backspace', 'h', 'h', 'Shift', 'Control']);
    for (const key of ['b', '1', '-', 'لا']) list.press([key], 2000);
    await list.leave();
    expect([list.held(), list.form.valid]).toEqual(['Jordan', true]);
    expect(list.heard).not.toHaveBeenCalled();
  });

  it('asks again for choices that could not be read as soon as somebody types once more', async () => {
    const again = vi.fn().mockResolvedValue(null);
    const list = await open(undefined, again);
    list.press([...'jap']);
    await list.leave();
    list.press([...'jor']);
    await list.leave();
    // Once for each word, not for each letter: further letters wait for the request that is
    // already running.
    expect(again).toHaveBeenCalledTimes(2);
  });

  it('shows what is meant, and asks for another choice where there is none', async () => {
    const list = await open();
    list.press([...'ni']);
    expect(list.shown()).toBe('Niger');
    list.press([...'x']);
    // "nix" fits nothing, so the box goes back to what the field holds, here nothing.
    expect(list.shown()).toBe('forms.placeholders.select');
    await list.leave();
    expect(list.told()).toContain('nix');
    list.press([...'jap']);
    await list.leave();
    expect([list.held(), list.form.valid]).toEqual(['Japan', true]);

    list.press([...'nix']);
    await list.leave();
    expect([list.held(), list.form.valid]).toEqual(['Japan', false]);
    // he has looked what there is, and leaves it so
    list.press(['ArrowDown']);
    // The box ends at "Japan", where it began, yet leaving it counts as a choice and ends the
    // refusal.
    list.move(1);
    list.press(['ArrowUp']);
    list.move(-1);
    await list.leave();
    expect([list.held(), list.form.valid]).toEqual(['Japan', true]);
  });

  describe('has refused something, which', () => {
    const refuse = async (more?: ListOptions) => {
      const list = await open('Jordan', undefined, more);
      list.press([...'nix']);
      await list.leave();
      expect(list.isRefused()).toBe(true);
      return list;
    };
    // Same values as strings, with other labels and in reverse order. The third from the end is
    // therefore value 2, still "Jordan", and the refusal has to stay.
    const renamed = (all: OptionItem[]) =>
      all.map(({ value }) => new OptionItem({ label: `${value}.`, value: String(value) })).reverse();

    it.each<[string, boolean, (list: Awaited<ReturnType<typeof refuse>>) => unknown]>([
      ['ends with another value', true, ({ fill }) => fill({ country: options[0] })],
      ['ends with the value', true, ({ fill }) => fill({ country: undefined })],
      ['ends with other choices', true, ({ props, fill }) => ((props.options = options.slice(1)), fill({}))],
      ['stays in a new model', false, ({ fill }) => fill({ country: renamed(options).at(-3) })],
      ['stays in another language', false, ({ props, fill }) => ((props.options = renamed(options)), fill({}))],
      [
        'ends with a field that was hidden',
        true,
        async ({ fill }) => (await fill({ city: 1 }), await fill({ city: 0 })),
      ],
    ])('%s', async (_, isOver, change) => {
      // Any truthy `city` hides the field.
      const list = await refuse({ hide: (_, { city }) => !!city });
      await change(list);
      expect(list.isRefused()).toBe(!isOver);
    });

    it.each([false, true])(
      'ends when a long list is left without a choice, if it need not be made: %s',
      async (required) => {
        // Thirty options exceed the limit of 20, so pressing the mouse opens the searchable sheet
        // instead of the browser's list.
        const list = await refuse({ required, options: [options, options, options].flat() });
        list.box.dispatchEvent(new MouseEvent('mousedown'));
        await list.leave();
        // Closing the sheet without a choice accepts an optional field as it is, while a required
        // one stays refused.
        expect(list.isRefused()).toBe(required);
      },
    );
  });
});
