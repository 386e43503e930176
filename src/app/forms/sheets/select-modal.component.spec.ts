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
  // "Every day" has the value 8 in the back office.
  const getValue = (label?: string, index = 0) => (label === 'Every day' ? 8 : index);
  const options = labels.map((label, index) => new OptionItem({ label, value: getValue(label, index) }));
  for (const [name, value] of Object.entries({ options, ...inputs })) fixture.componentRef.setInput(name, value);
  fixture.autoDetectChanges();
  const page: HTMLElement = fixture.nativeElement;
  const getLabel = (row: Element) => row.closest('.velmo-choice')!.textContent;
  const search = page.querySelector<HTMLInputElement>('input[type=search]')!;
  return {
    search,
    getVisibleLabels: () => [...page.querySelectorAll('.velmo-choice')].map(getLabel),
    getEnabledLabels: () => [...page.querySelectorAll('.velmo-choice > :enabled')].map(getLabel),
    typeSearch: async (text: string) => {
      search.value = text;
      search.dispatchEvent(new Event('input'));
      await fixture.whenStable();
    },
    toggle: async (label: string) => {
      const option = [...page.querySelectorAll('.velmo-choice')].find((row) => getLabel(row) === label);
      option!.querySelector('input')!.click();
      await fixture.whenStable();
    },
    confirm: () => {
      page.querySelector<HTMLElement>('ion-footer ion-button')!.click();
      return modals.dismiss.mock.lastCall?.[0]?.map(({ label }: OptionItem) => label);
    },
  };
}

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

describe('Select modal for several options', () => {
  const labels = ['Leaflets', 'News', 'Social media', 'Every day'];
  const openDays = () => openModal(labels, { search: true, multiple: true, hasExclusiveOption: true });

  it('selects a single search result on confirm, unless the user has toggled an option since the search', async () => {
    const list = await openDays();
    await list.typeSearch('leaf');
    expect(list.confirm()).toEqual(['Leaflets']);
    await list.typeSearch('social');
    await list.toggle('Social media');
    expect(list.confirm()).toEqual(['Leaflets', 'Social media']);
    await list.toggle('Social media');
    expect(list.confirm()).toEqual(['Leaflets']);
  });

  it('deselects and disables all other options while the exclusive option is selected', async () => {
    const list = await openDays();
    await list.toggle('News');
    await list.toggle('Every day');
    expect(list.confirm()).toEqual(['Every day']);
    expect(list.getEnabledLabels()).toEqual(['Every day']);
    await list.toggle('Every day');
    expect([list.confirm(), list.getEnabledLabels()]).toEqual([[], labels]);
  });

  it('closes without a result if the user confirms or clicks beside the modal without a new selection', async () => {
    const list = await openDays();
    const clickBeside = () => document.dispatchEvent(new Event('ionBackdropTap'));
    list.confirm();
    clickBeside();
    expect(modals.dismiss.mock.calls).toEqual([[undefined], [undefined]]);
    await list.toggle('News');
    clickBeside();
    expect(modals.dismiss).toHaveBeenLastCalledWith([expect.objectContaining({ label: 'News' })]);
  });
});
