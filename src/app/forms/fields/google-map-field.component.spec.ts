import { Component, signal } from '@angular/core';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { FormGroup } from '@angular/forms';
import { provideTranslateService } from '@ngx-translate/core';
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
  const deira = { address: 'Deira, Dubai', loadPosition: async () => ({ latitude: 25.27, longitude: 55.31 }) };
  const storedPlace = { lat: 25.27, long: 55.31, address: 'Deira, Dubai' };
  const maps = { loadPlaceSuggestions: vi.fn(), loadAddress: vi.fn() };
  let fixture: ComponentFixture<Page>;

  const renderField = async (place?: object, options = {}) => {
    vi.clearAllMocks();
    maps.loadAddress.mockResolvedValue('');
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
    search().value = text;
    search().dispatchEvent(new Event('input'));
    await fixture.whenStable();
  };
  const tapSuggestion = async () => {
    await expect.poll(() => find('.velmo-choice')).not.toBeNull();
    find('.velmo-choice')!.click();
    await fixture.whenStable();
  };
  const moveMarker = async () => {
    find('app-map button')!.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowUp' }));
    await fixture.whenStable();
  };

  it('has coordinates only while the text contains the words of the selected place', async () => {
    maps.loadPlaceSuggestions.mockResolvedValue([deira]);
    await renderField();
    expect(value()).toEqual([]);
    expect(errors()).toMatchObject({ required: true });

    await type('Dei');
    expect(value()).toEqual({ lat: '', long: '', address: 'Dei' });
    expect(errors()).toEqual({ locationNotValid: true });
    expect(find('app-map')).toBeNull();

    await tapSuggestion();
    expect(value()).toEqual(storedPlace);
    expect(search().value).toBe('Deira, Dubai');
    expect(errors()).toBeNull();
    expect([find('app-map'), find('.velmo-choice')]).toEqual([expect.anything(), null]);

    await type('Villa 12, Deira, Dubai ');
    expect(value()).toEqual({ ...storedPlace, address: 'Villa 12, Deira, Dubai' });
    await type('Deira, Dubaix');
    expect(value()).toEqual({ lat: '', long: '', address: 'Deira, Dubaix' });
    expect(find('app-map')).not.toBeNull();
    await type('');
    expect(find('app-map')).toBeNull();
  });

  it.each([null, ''])(
    'does not combine a typed address with the coordinates of a stored place whose address is %j',
    async (address) => {
      maps.loadPlaceSuggestions.mockResolvedValue([]);
      await renderField({ ...storedPlace, address });
      await type('Villa 12');
      expect(value()).toEqual({ lat: '', long: '', address: 'Villa 12' });
    },
  );

  it('stores the position of a moved marker at once and ignores the address of an earlier position', async () => {
    await renderField({ ...storedPlace, lat: '25.27' });
    expect(value()).toEqual(storedPlace);

    let respondToFirstCall = (_: string) => {};
    maps.loadAddress.mockReturnValueOnce(new Promise((resolve) => (respondToFirstCall = resolve)));
    maps.loadAddress.mockResolvedValueOnce('North of Deira');
    await moveMarker();
    expect(value()).toEqual({ ...storedPlace, lat: expect.closeTo(25.274, 3) });
    await moveMarker();
    respondToFirstCall('Stale address');
    await fixture.whenStable();
    expect(value()).toMatchObject({ lat: expect.closeTo(25.278, 3), address: 'North of Deira' });

    maps.loadAddress.mockRejectedValueOnce(new Error('offline'));
    await moveMarker();
    expect(value()).toMatchObject({ lat: expect.closeTo(25.282, 3), address: 'North of Deira' });
  });

  it('has no coordinates if the position of a selected suggestion fails to load, and shows the suggestions again', async () => {
    const loadPosition = vi.fn().mockRejectedValueOnce(new Error('offline')).mockImplementation(deira.loadPosition);
    maps.loadPlaceSuggestions.mockResolvedValue([{ ...deira, loadPosition }]);
    await renderField();
    await type('Dei');
    await tapSuggestion();
    expect(value()).toEqual({ lat: '', long: '', address: 'Deira, Dubai' });
    await tapSuggestion();
    expect(value()).toEqual(storedPlace);
  });

  it('disables the marker, removes the map of a cleared place and hides the map if hideMap is set', async () => {
    await renderField(storedPlace, { disabled: true });
    expect(search().disabled).toBe(true);
    expect(find<HTMLButtonElement>('app-map button')!.disabled).toBe(true);

    fixture.componentInstance.model.set({});
    await fixture.whenStable();
    expect(search().value).toBe('');
    expect(find('app-map')).toBeNull();

    TestBed.resetTestingModule();
    await renderField(storedPlace, { hideMap: true });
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
