import { Component, signal } from '@angular/core';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { FormGroup } from '@angular/forms';
import { provideTranslateService } from '@ngx-translate/core';
import { CommonService } from '../../common/common.service';
import { MapService } from '../../device/maps/map.service';
import { FormDefinition, map, Model } from '../form-definition';
import { FormFieldsModule } from '../form-fields.module';

@Component({
  imports: [FormFieldsModule],
  template: `<app-form [form]="form" [fields]="fields()" [model]="model()" />`,
})
class Page {
  readonly form = new FormGroup({});
  readonly fields = signal<FormDefinition>([]);
  readonly model = signal<Model>({});
}

describe('Map field', () => {
  const deira = { latitude: 25.27, longitude: 55.31 };
  const maps = { loadPlaceSuggestions: vi.fn(), loadAddress: vi.fn() };
  const showMessageBar = vi.fn();
  let fixture: ComponentFixture<Page>;

  const renderField = async (place?: object, options = {}) => {
    vi.clearAllMocks();
    maps.loadAddress.mockResolvedValue('');
    TestBed.configureTestingModule({
      providers: [
        provideTranslateService(),
        { provide: MapService, useValue: maps },
        { provide: CommonService, useValue: { showMessageBar } },
      ],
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
  const selectSuggestion = async (text: string) => {
    await type(text);
    await expect.poll(() => find('[role=option]')).not.toBeNull();
    find('[role=option]')!.click();
    await fixture.whenStable();
  };
  /** The map is loaded lazily and receives its position later. */
  const waitForMarker = async () => {
    const button = await vi.waitUntil(() => find<HTMLButtonElement>('app-map button'));
    await fixture.whenStable();
    return button;
  };
  const pressKey = async (key: string) => {
    (await waitForMarker()).dispatchEvent(new KeyboardEvent('keydown', { key }));
    await fixture.whenStable();
  };

  it('has coordinates only while the text contains the name of the selected place', async () => {
    maps.loadPlaceSuggestions.mockResolvedValue([{ address: 'Deira, Dubai', loadPosition: async () => deira }]);
    await renderField();
    expect(value()).toEqual([]);
    expect(errors()).toMatchObject({ required: true });

    await type('Dei');
    expect(value()).toEqual({ lat: '', long: '', address: 'Dei' });
    expect(errors()).toEqual({ locationNotValid: true });
    expect(find('app-map')).toBeNull();

    await selectSuggestion('Deir');
    expect(value()).toEqual({ lat: 25.27, long: 55.31, address: 'Deira, Dubai' });
    expect(errors()).toBeNull();
    expect(find('app-map')).not.toBeNull();

    await type('Deira, Dubaix');
    expect(value()).toEqual({ lat: '', long: '', address: 'Deira, Dubaix' });
    expect(find('app-map')).not.toBeNull();
    await type('Deira, Dubai, villa 12');
    expect(value()).toEqual({ lat: 25.27, long: 55.31, address: 'Deira, Dubai, villa 12' });

    await type('');
    expect(find('app-map')).toBeNull();
    await type('D');
    expect(find('app-map')).toBeNull();
  });

  it.each([
    ['al quoz,dubai', 25.13],
    ['Al Quoz', 25.13],
    ['القُوز', 25.13],
    ['ديره', 25.13],
    ['Al Barsha', ''],
    ['Al', ''],
  ])(
    'selects a suggestion on blur only if it is the only match: the text %o leads to the latitude %o',
    async (text, lat) => {
      const places = [
        'Al Quoz - Dubai - United Arab Emirates',
        'Al Barsha - Dubai',
        'Al Barsha - Sharjah',
        'القوز، دبي',
        'ديرة، دبي',
      ];
      const found = places.map((address) => ({
        address,
        loadPosition: async () => ({ latitude: 25.13, longitude: 55.24 }),
      }));
      maps.loadPlaceSuggestions.mockResolvedValue(found);
      await renderField();
      await type(text);
      search().blur();
      await vi.waitUntil(() => maps.loadPlaceSuggestions.mock.calls.length);
      await fixture.whenStable();
      expect(value()).toMatchObject({ lat });
      expect(find('[role=option]')).toBeNull();

      // The text is ambiguous, so the suggestions appear again.
      search().focus();
      if (!lat) await expect.poll(() => find('[role=option]')).not.toBeNull();
      else expect(places).toContain(search().value);
    },
  );

  it('selects a place on Enter only after the suggestions for the current text have loaded', async () => {
    const places = ['Al Karama, Dubai', 'Al Quoz, Dubai'].map((address) => ({
      address,
      loadPosition: async () => deira,
    }));
    let respond = (_: object[]) => {};
    maps.loadPlaceSuggestions.mockImplementation(() => new Promise((resolve) => (respond = resolve)));
    const waitForCalls = (times: number) => vi.waitUntil(() => maps.loadPlaceSuggestions.mock.calls.length === times);
    const pressEnter = () => search().dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }));
    const options = () => fixture.nativeElement.querySelectorAll('[role=option]').length;
    await renderField();
    await type('A');
    await waitForCalls(1);
    await type('Al');
    respond(places.slice(0, 1));
    await waitForCalls(2);
    expect(options()).toBe(0);
    respond(places);
    await expect.poll(options).toBe(2);
    pressEnter();
    expect([search().value, options()]).toEqual(['Al', 2]);

    await type('Al Quoz');
    pressEnter();
    pressEnter();
    expect(value()).toEqual({ lat: '', long: '', address: 'Al Quoz' });
    await waitForCalls(3);
    respond(places);
    await expect.poll(value).toEqual({ lat: 25.27, long: 55.31, address: 'Al Quoz, Dubai' });

    await type('karam');
    pressEnter();
    await waitForCalls(4);
    respond(places.slice(0, 1));
    await expect.poll(options).toBe(1);
    expect(value()).toMatchObject({ lat: '', address: 'karam' });
    pressEnter();
    await expect.poll(value).toMatchObject({ lat: 25.27, address: 'Al Karama, Dubai' });
  });

  it('stores the position of a moved marker at once and ignores stale addresses', async () => {
    await renderField({ lat: '25.27', long: '55.31', address: 'Deira, Dubai' });
    expect(search().value).toBe('Deira, Dubai');
    expect(value()).toEqual({ lat: 25.27, long: 55.31, address: 'Deira, Dubai' });

    await type('Deira, Dubai, villa 12');
    let respondToFirstCall = (_: string) => {};
    const late = () => new Promise((resolve) => (respondToFirstCall = resolve as typeof respondToFirstCall));
    maps.loadAddress.mockImplementationOnce(late);
    maps.loadAddress.mockResolvedValueOnce('North of Deira');
    await pressKey('ArrowUp');
    const { lat } = value();
    expect(lat).toBeGreaterThan(25.27);
    expect(value()).toMatchObject({ long: 55.31, address: 'Deira, Dubai, villa 12' });
    await pressKey('ArrowUp');
    respondToFirstCall('Too late');
    await fixture.whenStable();
    expect(value()).toMatchObject({ long: 55.31, address: 'North of Deira, villa 12' });
    expect(value().lat).toBeGreaterThan(lat);

    maps.loadAddress.mockRejectedValueOnce(new Error('no answer'));
    await pressKey('ArrowLeft');
    expect(value().long).toBeLessThan(55.31);
    expect(value().address).toBe('North of Deira, villa 12');

    maps.loadAddress.mockImplementationOnce(late);
    await pressKey('ArrowUp');
    maps.loadPlaceSuggestions.mockResolvedValue([
      { address: 'Al Quoz, Dubai', loadPosition: () => new Promise(() => {}) },
    ]);
    await selectSuggestion('Al Quoz');
    respondToFirstCall('Too late');
    await fixture.whenStable();
    expect(value()).toEqual({ lat: '', long: '', address: 'Al Quoz, Dubai' });

    // The user edits the house number of a stored address and keeps the coordinates.
    fixture.componentInstance.model.set({ place: { lat: 25.27, long: 55.31, address: 'Deira, Dubai, villa 12' } });
    await fixture.whenStable();
    maps.loadAddress.mockResolvedValueOnce('Deira, Dubai');
    await pressKey('ArrowUp');
    await type('Deira, Dubai, villa 14');
    expect(value()).toMatchObject({ long: 55.31, address: 'Deira, Dubai, villa 14' });
    await type('Deira, Sharjah, villa 14');
    expect(value()).toMatchObject({ lat: '' });
  });

  it('keeps the house number when the user selects another place or moves the marker', async () => {
    maps.loadPlaceSuggestions.mockImplementation(async (text: string) =>
      [
        { address: 'Deira, Dubai', loadPosition: async () => deira },
        { address: 'Dubai - United Arab Emirates', loadPosition: async () => ({ latitude: 25, longitude: 55 }) },
      ].filter(({ address }) => address.startsWith(text)),
    );
    const leave = async () => {
      search().blur();
      await vi.waitUntil(() => maps.loadPlaceSuggestions.mock.calls.length);
      await fixture.whenStable();
    };
    await renderField();
    await type('Villa 12, Deira, Dubai');
    await leave();
    await expect.poll(value).toEqual({ lat: 25.27, long: 55.31, address: 'Villa 12, Deira, Dubai' });
    await type('Villa 14, Deira, Dubai');
    expect(value()).toMatchObject({ lat: 25.27 });
    maps.loadAddress.mockResolvedValueOnce('Al Quoz, Dubai');
    await pressKey('ArrowUp');
    await expect.poll(value).toMatchObject({ address: 'Villa 14, Al Quoz, Dubai' });

    // The text names an unknown part of Dubai, so it does not match the suggestion "Dubai".
    await type('Villa 12, Dairra, Dubai');
    await leave();
    expect(value()).toMatchObject({ lat: '', address: 'Villa 12, Dairra, Dubai' });
    await selectSuggestion('Villa 12, Deira');
    await expect.poll(value).toMatchObject({ lat: 25.27, address: 'Villa 12, Deira, Dubai' });
  });

  it('keeps the coordinates of a stored place when the user edits the house number', async () => {
    await renderField({ lat: 25.2, long: 55.3, address: 'Villa 12, Deira - Dubai - United Arab Emirates' });
    maps.loadAddress.mockResolvedValueOnce('8 Street 5 - Deira - Dubai - United Arab Emirates');
    await type('Villa 14, Deira - Dubai - United Arab Emirates');
    await expect.poll(value).toMatchObject({ lat: 25.2 });
    maps.loadAddress.mockResolvedValueOnce('Al Quoz - Dubai - United Arab Emirates');
    await pressKey('ArrowUp');
    await expect.poll(value).toMatchObject({ address: 'Villa 14, Al Quoz - Dubai - United Arab Emirates' });
    await type('Villa 14, Al Barsha - Dubai - United Arab Emirates');
    expect(value()).toMatchObject({ lat: '' });
  });

  it('explains that the marker needs a long press if the user drags it at once by touch', async () => {
    await renderField({ lat: 25.27, long: 55.31, address: 'Deira, Dubai' });
    const button = await waitForMarker();
    const dispatchTouch = (type: string, clientY = 0) =>
      button.dispatchEvent(new PointerEvent(type, { pointerType: 'touch', clientY }));
    for (const [types, messageCount] of [
      [['pointerdown', 'pointerup'], 0],
      [['pointerdown', 'pointercancel'], 1],
      [['pointerdown', 'pointermove', 'pointercancel'], 2],
    ] as const) {
      for (const type of types) dispatchTouch(type, type === 'pointermove' ? 40 : 0);
      expect(showMessageBar).toHaveBeenCalledTimes(messageCount);
    }
  });

  it('disables the marker, removes the map of a cleared place and hides the map if hideMap is set', async () => {
    const place = { lat: 25.27, long: 55.31, address: 'Deira, Dubai' };
    await renderField(place, { disabled: true });
    expect(search().disabled).toBe(true);
    expect((await waitForMarker()).disabled).toBe(true);

    fixture.componentInstance.model.set({});
    await fixture.whenStable();
    expect(search().value).toBe('');
    expect(find('app-map')).toBeNull();

    TestBed.resetTestingModule();
    await renderField(place, { hideMap: true });
    expect(search().value).toBe('Deira, Dubai');
    expect(find('app-map')).toBeNull();
  });

  it('makes a read-only field inert only if it has no place', async () => {
    await renderField({ lat: 25.27, long: 55.31 }, { disabled: true });
    expect(search().value).toBe('');
    expect(find('app-map')).not.toBeNull();
    expect(find('.velmo-fact')!.inert).toBe(false);

    fixture.componentInstance.model.set({ place: { lat: 0, long: 0, address: undefined } });
    await fixture.whenStable();
    expect(find('.velmo-fact')!.inert).toBe(true);
  });
});
