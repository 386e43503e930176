import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import { provideTranslateService } from '@ngx-translate/core';
import { OptionItem } from '../../api/shared';
import { PickListComponent } from './pick-list.component';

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
  TestBed.configureTestingModule({
    providers: [provideTranslateService(), { provide: ModalController, useValue: {} }],
  });
  const options = ['الأردن', 'القُرآن', 'إصدار شهادة إشهار الإسلام', 'Côte d’Ivoire', 'مسجد 5', undefined].map(
    (label, value) => new OptionItem({ label, value }),
  );
  const fixture = TestBed.createComponent(PickListComponent);
  fixture.componentRef.setInput('options', options);
  fixture.componentRef.setInput('search', true);
  fixture.autoDetectChanges();
  const page: HTMLElement = fixture.nativeElement;
  const search = page.querySelector<HTMLInputElement>('input[type=search]')!;
  search.value = written;
  search.dispatchEvent(new Event('input'));
  await fixture.whenStable();
  expect([...page.querySelectorAll('.velmo-choice')].map(({ textContent }) => textContent)).toEqual([choice]);
  expect(search.value).toBe(written);
});
