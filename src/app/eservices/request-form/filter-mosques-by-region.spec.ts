import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Event, NavigationStart, Router } from '@angular/router';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { Observable, of, Subject, throwError } from 'rxjs';
import { LookupsClient } from '../../api/lookups';
import { OptionItem } from '../../api/shared';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { DataLoader } from '../../common/page/data-page';
import { loadMissingOptions } from '../../forms/option-lists.service';
import { dropdown, FormDefinition, FormField, Model, picker, row, text } from '../../forms/form-definition';
import { FormService } from '../../forms/form.service';
import { filterMosquesByRegion } from './filter-mosques-by-region';

const noor = new OptionItem({ value: 'noor', label: 'Al Noor' });
const salam = new OptionItem({ value: 'salam', label: 'Al Salam' });
const failure = throwError(() => new Error());

describe('filterMosquesByRegion', () => {
  const lookups = {
    getMosquesByRegionId: vi.fn((): Observable<OptionItem[] | null> => of([noor])),
    getMosquesById: vi.fn((): Observable<{ type: string }> => of({ type: 'Friday mosque' })),
  };
  const loadAllMosques = vi.fn((): Observable<OptionItem[] | null> => of(null));
  const page = {
    fields: signal<FormDefinition>([]),
    model: signal<Model>({}),
    isReadOnly: vi.fn(() => false),
    patchModel: (values: Model) => page.model.update((model) => ({ ...model, ...values })),
    createLoader: <T, Args extends unknown[]>(call: (...args: Args) => Observable<T>) => new DataLoader(call),
    requireBeforeSubmit: <R>(_: string, loader: R) => loader,
  };

  const renderForm = (model: Model, storedMosque?: OptionItem) => {
    page.model.set(model);
    const mosque = dropdown('mosque', '');
    mosque.props!.storedValue = storedMosque;
    page.fields.set([row([picker('region', ''), mosque, text('type', '')])]);
    TestBed.tick();
  };
  const getField = (key: string) => TestBed.inject(FormService).getField(key, page.fields()) as FormField;
  const selectOption = (key: string, value: unknown) => {
    page.patchModel({ [key]: value });
    getField(key).props!['onChange']({ value });
  };
  const getOptions = () => getField('mosque').props!.options;

  beforeEach(() => {
    vi.clearAllMocks();
    TestBed.configureTestingModule({
      providers: [
        provideTranslateService(),
        { provide: LookupsClient, useValue: lookups },
        { provide: CommonService, useValue: { withLoadingOverlay: <T>(call: T) => call } },
        { provide: DialogService, useValue: {} },
      ],
    });
    TestBed.runInInjectionContext(() =>
      filterMosquesByRegion(page, { region: 'region', mosque: 'mosque', type: 'type', loadAllMosques }),
    );
  });

  it('keeps the selected mosque of a stored request even if the mosques of its region fail to load', () => {
    for (const response of [of([salam]), of(null), failure]) {
      lookups.getMosquesByRegionId.mockReturnValueOnce(response);
      renderForm({ region: 'marsa', mosque: noor });
      expect(page.model()).toMatchObject({ mosque: noor, type: 'Friday mosque' });
    }
  });

  it('keeps the mosque of a stored request selectable until the user selects another region, even if its region no longer contains it', () => {
    lookups.getMosquesByRegionId.mockReturnValueOnce(failure);
    renderForm({ region: 'marsa', mosque: salam }, salam);
    expect(getOptions()).toEqual([salam]);
    TestBed.inject(TranslateService).use('ar');
    TestBed.tick();
    expect(getOptions()).toEqual([noor, salam]);
    selectOption('region', 'waha');
    expect(getOptions()).toEqual([noor]);
  });

  it('loads the mosque options of a read-only request only if the label of the selected mosque is missing', () => {
    page.isReadOnly.mockReturnValue(true);
    for (const mosque of [noor, undefined]) renderForm({ region: 'marsa', mosque });
    expect(lookups.getMosquesByRegionId).not.toHaveBeenCalled();
    renderForm({ region: 'marsa', mosque: { value: 'noor' } });
    expect(page.model()['mosque']).toEqual(noor);
    page.isReadOnly.mockReturnValue(false);
  });

  it('clears the selected mosque and the mosque options as soon as the user selects another region', () => {
    renderForm({ region: 'marsa', mosque: noor });
    const delayedResponse = new Subject<OptionItem[]>();
    lookups.getMosquesByRegionId.mockReturnValueOnce(delayedResponse);
    selectOption('region', 'waha');
    expect(page.model()).toMatchObject({ mosque: undefined, type: undefined });
    expect(getOptions()).toEqual([]);

    selectOption('region', 'marsa');
    delayedResponse.next([salam]);
    expect(getOptions()).toEqual([noor]);
    selectOption('mosque', noor);
    expect(page.model()['type']).toBe('Friday mosque');
  });

  it('keeps the mosque options after a language change if the translated ones fail to load', () => {
    renderForm({ region: 'marsa' });
    lookups.getMosquesByRegionId.mockReturnValueOnce(failure);
    TestBed.inject(TranslateService).use('ar');
    TestBed.tick();
    expect(getOptions()).toEqual([noor]);

    lookups.getMosquesByRegionId.mockReturnValueOnce(failure).mockReturnValueOnce(failure);
    selectOption('region', 'waha');
    TestBed.inject(TranslateService).use('en');
    TestBed.tick();
    expect(getOptions()).toEqual([]);
  });

  it('translates the mosque options and the selected mosque after a language change', () => {
    renderForm({ region: 'marsa', mosque: noor });
    const arabic = new OptionItem({ value: 'noor', label: 'مسجد النور' });
    lookups.getMosquesByRegionId.mockReturnValueOnce(of([arabic]));
    TestBed.inject(TranslateService).use('ar');
    TestBed.tick();
    expect(getOptions()).toEqual([arabic]);
    expect(page.model()['mosque']).toEqual(arabic);
  });

  it('keeps the mosque type after a language change if the translated one fails to load', () => {
    renderForm({ region: 'marsa', mosque: noor });
    lookups.getMosquesById.mockReturnValueOnce(failure).mockReturnValueOnce(failure);
    TestBed.inject(TranslateService).use('ar');
    TestBed.tick();
    expect(page.model()['type']).toBe('Friday mosque');
    selectOption('mosque', salam);
    expect(page.model()['type']).toBeUndefined();
  });

  it('offers all mosques until the user selects a region', () => {
    loadAllMosques.mockReturnValueOnce(of([noor, salam]));
    renderForm({});
    expect(getOptions()).toEqual([noor, salam]);
    selectOption('region', 'marsa');
    expect(getOptions()).toEqual([noor]);
  });

  it('waits for pending mosque options when the user opens the mosque field', async () => {
    const delayedResponse = new Subject<OptionItem[]>();
    loadAllMosques.mockReturnValueOnce(delayedResponse);
    renderForm({});
    const optionsOnOpen = loadMissingOptions(getField('mosque').props).then(getOptions);
    await new Promise((resolve) => setTimeout(resolve));
    delayedResponse.next([noor]);
    expect(await optionsOnOpen).toEqual([noor]);
  });

  it('cancels loading the mosque options when the user leaves the page, and loads them again when the user opens the field', async () => {
    const delayedResponse = new Subject<OptionItem[]>();
    lookups.getMosquesByRegionId.mockReturnValueOnce(delayedResponse);
    renderForm({ region: 'marsa' });
    (TestBed.inject(Router).events as Subject<Event>).next(new NavigationStart(1, '/home'));
    expect(delayedResponse.observed).toBe(false);
    const optionsOnOpen = loadMissingOptions(getField('mosque').props).then(getOptions);
    await new Promise((resolve) => setTimeout(resolve));
    delayedResponse.next([noor]);
    expect(await optionsOnOpen).toEqual([noor]);
  });

  it('ignores mosque options that were requested for the previous form', () => {
    const delayedResponse = new Subject<OptionItem[]>();
    lookups.getMosquesByRegionId.mockReturnValueOnce(delayedResponse);
    renderForm({ region: 'marsa' });
    renderForm({});
    delayedResponse.next([noor]);
    expect(getOptions()).toEqual([]);
  });
});
