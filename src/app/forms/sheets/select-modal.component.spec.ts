import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import { provideTranslateService } from '@ngx-translate/core';
import { OptionItem } from '../../api/shared';
import { SelectModalComponent } from './select-modal.component';

const modals = { dismiss: vi.fn() };

async function openModal(labels: (string | undefined)[], inputs: object = { search: true }) {
  modals.dismiss.mockClear();
  TestBed.configureTestingModule({
    providers: [provideTranslateService(), { provide: ModalController, useValue: modals }],
  });
  const fixture = TestBed.createComponent(SelectModalComponent);
  const options = labels.map((label, value) => new OptionItem({ label, value }));
  for (const [name, value] of Object.entries({ options, ...inputs })) fixture.componentRef.setInput(name, value);
  fixture.autoDetectChanges();
  const page: HTMLElement = fixture.nativeElement;
  document.body.append(page);
  const getLabel = (row?: Element | null) => row?.closest('.velmo-choice')?.textContent;
  const search = page.querySelector<HTMLInputElement>('input[type=search]')!;
  return {
    search,
    getVisibleLabels: () => [...page.querySelectorAll('.velmo-choice')].map(getLabel),
    getFocusedLabel: () => getLabel(document.activeElement),
    typeSearch: async (text: string) => {
      search.value = text;
      search.dispatchEvent(new Event('input'));
      await fixture.whenStable();
    },
    pressKeys: async (...keys: string[]) => {
      for (const key of keys) {
        const target = page.contains(document.activeElement) ? document.activeElement! : page;
        target.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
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
])('the select modal finds for the search text %o the option %o', async (written, choice) => {
  const list = await openModal(['الأردن', 'القُرآن', 'إصدار شهادة إشهار الإسلام', 'Côte d’Ivoire', 'مسجد 5', undefined]);
  await list.typeSearch(written);
  expect(list.getVisibleLabels()).toEqual([choice]);
  expect(list.search.value).toBe(written);
});

it.each([
  ['India', 'India'],
  ['ind', 'Indiana'],
  ['sudan', 'Sudan'],
  ['الهند', 'الهند'],
  ['هند', 'الهند'],
  ['an', 'British Indian Ocean Territory'],
])('Enter after the search text %o focuses the option %o in the select modal', async (written, choice) => {
  const list = await openModal([
    ...['British Indian Ocean Territory', 'Indiana', 'India', 'South Sudan', 'Sudan'],
    ...['الإقليم البريطاني في المحيط الهندي', 'الهند'],
  ]);
  await list.typeSearch(written);
  list.search.focus();
  await list.pressKeys('Enter');
  expect(list.getFocusedLabel()).toBe(choice);
});

describe('Select modal for several options', () => {
  const labels = ['Leaflets', 'News', 'Newspapers', 'Social media'];

  it('selects a single search result on confirm, unless the user has toggled an option since the search', async () => {
    const list = await openModal(labels, { search: true, multiple: true });
    await list.typeSearch('leaf');
    expect(list.confirm()).toEqual(['Leaflets']);
    await list.typeSearch('social');
    list.search.focus();
    await list.pressKeys('Enter', 'Enter');
    expect(list.confirm()).toEqual(['Leaflets', 'Social media']);
    await list.pressKeys(' ');
    expect(list.confirm()).toEqual(['Leaflets']);
  });

  it('selects options by typing their names, even if the modal was still opening', async () => {
    const list = await openModal(labels, { multiple: true });
    await list.pressKeys('n', 'e', 'w', 's', ' ', 's', 'o', 'c', 'i', 'a', 'l', ' ', 'm');
    expect(list.getFocusedLabel()).toBe('Social media');
    await list.pressKeys('Enter');
    expect(modals.dismiss).not.toHaveBeenCalled();
    await list.pressKeys('Enter');
    expect(modals.dismiss.mock.lastCall![0]).toMatchObject([{ label: 'News' }, { label: 'Social media' }]);
  });
});
