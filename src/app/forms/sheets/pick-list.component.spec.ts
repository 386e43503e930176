import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import { provideTranslateService } from '@ngx-translate/core';
import { OptionItem } from '../../api/shared';
import { PickListComponent } from './pick-list.component';

const modals = { dismiss: vi.fn() };

async function open(labels: (string | undefined)[], inputs: object = { search: true }) {
  modals.dismiss.mockClear();
  TestBed.configureTestingModule({
    providers: [provideTranslateService(), { provide: ModalController, useValue: modals }],
  });
  const fixture = TestBed.createComponent(PickListComponent);
  const options = labels.map((label, value) => new OptionItem({ label, value }));
  for (const [name, value] of Object.entries({ options, ...inputs })) fixture.componentRef.setInput(name, value);
  fixture.autoDetectChanges();
  const page: HTMLElement = fixture.nativeElement;
  document.body.append(page);
  const nameOf = (row?: Element | null) => row?.closest('.velmo-choice')?.textContent;
  const search = page.querySelector<HTMLInputElement>('input[type=search]')!;
  return {
    search,
    choices: () => [...page.querySelectorAll('.velmo-choice')].map(nameOf),
    led: () => nameOf(document.activeElement),
    write: async (text: string) => {
      search.value = text;
      search.dispatchEvent(new Event('input'));
      await fixture.whenStable();
    },
    press: async (...keys: string[]) => {
      for (const key of keys) {
        const place = page.contains(document.activeElement) ? document.activeElement! : page;
        place.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
        await fixture.whenStable();
      }
    },
    confirm: () => {
      page.querySelector<HTMLElement>('ion-footer ion-button')!.click();
      return modals.dismiss.mock.lastCall?.[0].map(({ label }: OptionItem) => label);
    },
  };
}

afterEach(() => document.body.replaceChildren());

it.each([
  ['الاردن', 'الأردن'],
  ['اسلام شهاده', 'إصدار شهادة إشهار الإسلام'],
  ['الشهادة ـ', 'إصدار شهادة إشهار الإسلام'],
  ['قرآن ', 'القُرآن'],
  ['\u200FCOTE', 'Côte d’Ivoire'],
  ['cote d', 'Côte d’Ivoire'],
  ["D'Ivoire c", 'Côte d’Ivoire'],
  ['مسجد ٥', 'مسجد 5'],
  ['5', 'مسجد 5'],
])('a list of choices finds for %o the choice %o', async (written, choice) => {
  const list = await open(['الأردن', 'القُرآن', 'إصدار شهادة إشهار الإسلام', 'Côte d’Ivoire', 'مسجد 5', undefined]);
  await list.write(written);
  expect(list.choices()).toEqual([choice]);
  expect(list.search.value).toBe(written);
});

it.each([
  ['India', 'India'],
  ['ind', 'Indiana'],
  ['sudan', 'Sudan'],
  ['الهند', 'الهند'],
  ['هند', 'الهند'],
  ['an', 'British Indian Ocean Territory'],
])('Enter behind %o leads to %o', async (written, choice) => {
  const list = await open([
    ...['British Indian Ocean Territory', 'Indiana', 'India', 'South Sudan', 'Sudan'],
    ...['الإقليم البريطاني في المحيط الهندي', 'الهند'],
  ]);
  await list.write(written);
  list.search.focus();
  await list.press('Enter');
  expect(list.led()).toBe(choice);
});

describe('A list of several', () => {
  const labels = ['Leaflets', 'News', 'Newspapers', 'Social media'];

  it('adds what was looked for, unless somebody has ticked something since', async () => {
    const list = await open(labels, { search: true, multiple: true });
    await list.write('leaf');
    expect(list.confirm()).toEqual(['Leaflets']);
    await list.write('social');
    list.search.focus();
    await list.press('Enter', 'Enter');
    expect(list.confirm()).toEqual(['Leaflets', 'Social media']);
    await list.press(' ');
    expect(list.confirm()).toEqual(['Leaflets']);
  });

  it('is ticked with the keys alone, also with those that were pressed before it was open', async () => {
    const list = await open(labels, { multiple: true });
    await list.press('n', 'e', 'w', 's', ' ', 's', 'o', 'c', 'i', 'a', 'l', ' ', 'm');
    expect(list.led()).toBe('Social media');
    await list.press('Enter');
    expect(modals.dismiss).not.toHaveBeenCalled();
    await list.press('Enter');
    expect(modals.dismiss.mock.lastCall![0]).toMatchObject([{ label: 'News' }, { label: 'Social media' }]);
  });
});
