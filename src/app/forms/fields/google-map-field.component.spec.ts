import { Component, signal } from '@angular/core';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { FormGroup } from '@angular/forms';
import { provideTranslateService } from '@ngx-translate/core';
import { MapService } from '../../device/maps/map.service';
import { Definition, map, Model } from '../definition';
import { FormFieldsModule } from '../form-fields.module';

@Component({
  imports: [FormFieldsModule],
  template: `<app-form [form]="form" [fields]="fields()" [model]="model()" />`,
})
class Page {
  readonly form = new FormGroup({});
  readonly fields = signal<Definition>([]);
  readonly model = signal<Model>({});
}

describe('A map field', () => {
  const deira = { latitude: 25.27, longitude: 55.31 };
  const maps = { suggest: vi.fn(), addressAt: vi.fn() };
  let fixture: ComponentFixture<Page>;

  const open = async (place?: object, options = {}) => {
    vi.clearAllMocks();
    TestBed.configureTestingModule({
      providers: [provideTranslateService(), { provide: MapService, useValue: maps }],
    });
    fixture = TestBed.createComponent(Page);
    fixture.autoDetectChanges();
    fixture.componentInstance.fields.set([map('place', 'Place', options)]);
    if (place) fixture.componentInstance.model.set({ place });
    await fixture.whenStable();
  };

  const find = <E extends HTMLElement>(selector: string): E | null => fixture.nativeElement.querySelector(selector);
  const value = () => fixture.componentInstance.model()['place'];
  const errors = () => fixture.componentInstance.form.get('place')!.errors;
  const search = () => find<HTMLInputElement>('input')!;
  const type = async (text: string) => {
    search().focus();
    search().value = text;
    search().dispatchEvent(new Event('input'));
    await fixture.whenStable();
  };
  const choose = async (text: string) => {
    await type(text);
    await expect.poll(() => find('[role=option]')).not.toBeNull();
    find('[role=option]')!.click();
    await fixture.whenStable();
  };
  /** The app's own map comes in a file of its own. */
  const marker = () => vi.waitUntil(() => find<HTMLButtonElement>('app-map button'));
  const press = async (key: string) => {
    (await marker()).dispatchEvent(new KeyboardEvent('keydown', { key }));
    await fixture.whenStable();
  };

  it('holds a place only once one was chosen, and loses it with the next letter', async () => {
    maps.suggest.mockResolvedValue([{ address: 'Deira, Dubai', locate: async () => deira }]);
    await open();
    expect(value()).toEqual([]);
    expect(errors()).toMatchObject({ required: true });

    await type('Dei');
    expect(value()).toEqual({ lat: '', long: '', address: 'Dei' });
    expect(errors()).toEqual({ locationNotValid: true });
    expect(find('app-map')).toBeNull();

    await choose('Deir');
    expect(value()).toEqual({ lat: 25.27, long: 55.31, address: 'Deira, Dubai' });
    expect(errors()).toBeNull();
    expect(find('app-map')).not.toBeNull();

    await type('Deira, Dubai 1');
    expect(value()).toEqual({ lat: '', long: '', address: 'Deira, Dubai 1' });
    expect(find('app-map')).not.toBeNull();

    await type('');
    expect(find('app-map')).toBeNull();
    await type('D');
    expect(find('app-map')).toBeNull();
  });

  it.each([
    ['al quoz,dubai', 25.13],
    ['Al Quoz', 25.13],
    ['Al Barsha', ''],
    ['Al', ''],
  ])('takes %o for the place that is called so alone, also once the box was left', async (text, lat) => {
    const places = ['Al Quoz - Dubai - United Arab Emirates', 'Al Barsha - Dubai', 'Al Barsha - Sharjah'];
    const found = places.map((address) => ({ address, locate: async () => ({ latitude: 25.13, longitude: 55.24 }) }));
    maps.suggest.mockResolvedValue(found);
    await open();
    await type(text);
    search().blur();
    await vi.waitUntil(() => maps.suggest.mock.calls.length);
    await fixture.whenStable();
    expect(value()).toMatchObject({ lat });
    expect(find('[role=option]')).toBeNull();

    // whoever comes back is asked which one he means
    search().focus();
    if (!lat) await expect.poll(() => find('[role=option]')).not.toBeNull();
    else expect(search().value).toBe(places[0]);
  });

  it('names the place where its marker was dropped, unless it has been moved on', async () => {
    await open({ lat: '25.27', long: '55.31', address: 'Deira, Dubai' });
    expect(search().value).toBe('Deira, Dubai');
    expect(value()).toEqual({ lat: 25.27, long: 55.31, address: 'Deira, Dubai' });

    let answerFirst = (_: string) => {};
    maps.addressAt.mockReturnValueOnce(new Promise((resolve) => (answerFirst = resolve)));
    maps.addressAt.mockResolvedValueOnce('North of Deira');
    await press('ArrowUp');
    await press('ArrowUp');
    answerFirst('Too late');
    await fixture.whenStable();
    expect(value()).toMatchObject({ long: 55.31, address: 'North of Deira' });
    expect(value().lat).toBeGreaterThan(25.27);

    maps.addressAt.mockRejectedValue(new Error('no answer'));
    await press('ArrowLeft');
    expect(value()).toMatchObject({ long: 55.31, address: 'North of Deira' });
  });

  it('follows its page: emptied, locked, without a map', async () => {
    const place = { lat: 25.27, long: 55.31, address: 'Deira, Dubai' };
    await open(place, { disabled: true });
    expect(search().disabled).toBe(true);
    expect((await marker()).disabled).toBe(true);

    fixture.componentInstance.model.set({});
    await fixture.whenStable();
    expect(search().value).toBe('');
    expect(find('app-map')).toBeNull();

    TestBed.resetTestingModule();
    await open(place, { hideMap: true });
    expect(search().value).toBe('Deira, Dubai');
    expect(find('app-map')).toBeNull();
  });

  it('shows a place without an address on its map alone, and no caption without a place', async () => {
    await open({ lat: 25.27, long: 55.31 }, { disabled: true });
    expect(search().value).toBe('');
    expect(find('app-map')).not.toBeNull();
    expect(find('.velmo-fact')!.inert).toBe(false);

    fixture.componentInstance.model.set({ place: { lat: 0, long: 0, address: undefined } });
    await fixture.whenStable();
    expect(find('.velmo-fact')!.inert).toBe(true);
  });
});
