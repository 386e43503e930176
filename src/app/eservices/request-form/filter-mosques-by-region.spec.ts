import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Observable, of, Subject, throwError } from 'rxjs';
import { LookupsClient } from '../../api/lookups';
import { OptionItem } from '../../api/shared';
import { dropdown, FormDefinition, Model, picker, row, text } from '../../forms/form-definition';
import { FormService } from '../../forms/form.service';
import { OptionLists } from '../../forms/option-lists.service';
import { filterMosquesByRegion, showMosqueType } from './filter-mosques-by-region';
import type { FormPage } from './form-page';

const noor = new OptionItem({ value: 'noor', label: 'Al Noor' });
const salam = new OptionItem({ value: 'salam', label: 'Al Salam' });

describe('filterMosquesByRegion', () => {
  const lookups = {
    getMosquesByRegionId: vi.fn((): Observable<OptionItem[]> => of([noor])),
    getMosquesById: vi.fn(() => of({ type: 'Friday mosque' })),
  };
  const page = {
    phase: signal('form'),
    fields: signal<FormDefinition>([]),
    getField: (key: string) => TestBed.inject(FormService).getField(key, page.fields()),
    model: signal<Model>({}),
    optionLists: signal<OptionLists>({}),
    isReadOnly: () => false,
    patchModel: (values: Model) => page.model.update((model) => ({ ...model, ...values })),
    loadForSelection: (
      key: string,
      apiCall: Observable<unknown>,
      showData: (data?: unknown) => void,
      { keepsSelection = false } = {},
    ) => {
      const onError = () => {
        if (keepsSelection) return;
        page.patchModel({ [key]: undefined });
        showData();
      };
      apiCall.subscribe({ next: showData, error: onError });
    },
  };

  const finishLoading = async () => {
    TestBed.tick();
    await new Promise((resolve) => setTimeout(resolve));
  };
  const showForm = (model: Model, allMosques?: OptionItem[]) => {
    page.model.set(model);
    page.optionLists.set(allMosques ? { mosque: allMosques } : {});
    page.fields.set([row([picker('region', ''), dropdown('mosque', ''), text('type', '')])]);
    return finishLoading();
  };
  const getOptions = () => page.getField('mosque')!.props!.options;
  const selectOption = (key: string, value: unknown) => {
    page.patchModel({ [key]: value });
    page.getField(key)!.props!['onChange']({ value });
    return finishLoading();
  };

  beforeEach(() => {
    vi.clearAllMocks();
    TestBed.configureTestingModule({ providers: [{ provide: LookupsClient, useValue: lookups }] });
    TestBed.runInInjectionContext(() => {
      filterMosquesByRegion(page as unknown as FormPage, { region: 'region', mosque: 'mosque' });
      showMosqueType(page as unknown as FormPage, 'mosque', 'type');
    });
  });

  it('keeps the mosque of a stored request, and clears it when the user selects another region', async () => {
    await showForm({ region: 'marsa', mosque: noor });
    expect([getOptions(), page.model()]).toMatchObject([[noor], { mosque: noor, type: 'Friday mosque' }]);

    const response = new Subject<OptionItem[]>();
    lookups.getMosquesByRegionId.mockReturnValueOnce(response);
    await selectOption('region', 'waha');
    expect(getOptions(), 'the mosques of the previous region').toEqual([]);
    response.next([salam]);
    expect(getOptions()).toEqual([salam]);
    expect(page.model()).toMatchObject({ region: 'waha', mosque: undefined, type: undefined });
    await selectOption('mosque', salam);
    expect(page.model()['type']).toBe('Friday mosque');
  });

  it('offers the removed mosque of a stored request until the user selects another region', async () => {
    const fields = [row([picker('region', ''), dropdown('mosque', '')])];
    const [region, mosque] = fields[0].fieldGroup!;
    region.props!['storedValue'] = { value: 'waha' };
    mosque.props!['storedValue'] = salam;
    page.model.set({ region: 'waha', mosque: salam });
    page.fields.set(fields);
    await finishLoading();
    expect(getOptions()).toEqual([noor, salam]);
    await selectOption('region', 'marsa');
    expect(getOptions()).toEqual([noor]);
  });

  it('clears the region if its mosques fail to load, so that the user can select it again', async () => {
    await showForm({});
    lookups.getMosquesByRegionId.mockReturnValueOnce(throwError(() => new Error()));
    await selectOption('region', 'marsa');
    expect([page.model()['region'], getOptions()]).toEqual([undefined, []]);
    await selectOption('region', 'marsa');
    expect(getOptions()).toEqual([noor]);
  });

  it('keeps the region and the mosque if the API calls fail', async () => {
    lookups.getMosquesByRegionId.mockReturnValueOnce(throwError(() => new Error()));
    lookups.getMosquesById.mockReturnValueOnce(throwError(() => new Error()));
    await showForm({ region: 'marsa', mosque: noor });
    expect(page.model()).toMatchObject({ region: 'marsa', mosque: noor, type: undefined });
  });

  it('keeps a newly selected mosque if its type fails to load', async () => {
    await showForm({ region: 'marsa', mosque: noor });
    lookups.getMosquesById.mockReturnValueOnce(throwError(() => new Error()));
    await selectOption('mosque', salam);
    expect(page.model()).toMatchObject({ mosque: salam, type: undefined });
  });

  it('translates the mosques and the selected mosque after a language change', async () => {
    await showForm({ region: 'marsa', mosque: noor });
    const arabic = new OptionItem({ value: 'noor', label: 'مسجد النور' });
    lookups.getMosquesByRegionId.mockReturnValueOnce(of([arabic]));
    page.optionLists.set({});
    await finishLoading();
    expect([getOptions(), page.model()['mosque']]).toEqual([[arabic], arabic]);
  });

  it('offers all mosques until the user selects a region, if the form has loaded them', async () => {
    await showForm({}, [noor, salam]);
    expect(getOptions()).toEqual([noor, salam]);
    await selectOption('region', 'marsa');
    expect(getOptions()).toEqual([noor]);
  });
});
