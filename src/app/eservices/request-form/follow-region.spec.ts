import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Event, NavigationStart, Router } from '@angular/router';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { Observable, of, Subject, throwError } from 'rxjs';
import { LookupsClient } from '../../api/lookups';
import { OptionItem } from '../../api/shared';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { Load } from '../../common/page/data-page';
import { hasChoices } from '../../forms/choice-lists.service';
import { Definition, FormField, Model, picker, pickList, row, text } from '../../forms/definition';
import { FormService } from '../../forms/form.service';
import { followRegion } from './follow-region';

const noor = new OptionItem({ value: 'noor', label: 'Al Noor' });
const salam = new OptionItem({ value: 'salam', label: 'Al Salam' });
const failure = throwError(() => new Error());

describe('followRegion', () => {
  const lookups = {
    getMosquesByRegionId: vi.fn((): Observable<OptionItem[] | null> => of([noor])),
    getMosquesById: vi.fn((): Observable<{ type: string }> => of({ type: 'Friday mosque' })),
  };
  const all = vi.fn((): Observable<OptionItem[] | null> => of(null));
  const page = {
    fields: signal<Definition>([]),
    model: signal<Model>({}),
    isLocked: vi.fn(() => false),
    fill: (values: Model) => page.model.update((model) => ({ ...model, ...values })),
    loads: <T, Args extends unknown[]>(call: (...args: Args) => Observable<T>) => new Load(call),
    needs: <R>(_: string, reading: R) => reading,
  };

  const draw = (model: Model, held?: OptionItem) => {
    page.model.set(model);
    const mosque = pickList('mosque', '');
    mosque.props!.held = held;
    page.fields.set([row([picker('region', ''), mosque, text('type', '')])]);
    TestBed.tick();
  };
  const field = (key: string) => TestBed.inject(FormService).getField(key, page.fields()) as FormField;
  const choose = (key: string, value: unknown) => {
    page.fill({ [key]: value });
    field(key).props!['onChange']({ value });
  };
  const offered = () => field('mosque').props!.options;

  beforeEach(() => {
    vi.clearAllMocks();
    TestBed.configureTestingModule({
      providers: [
        provideTranslateService(),
        { provide: LookupsClient, useValue: lookups },
        { provide: CommonService, useValue: { covered: <T>(question: T) => question } },
        { provide: DialogService, useValue: {} },
      ],
    });
    TestBed.runInInjectionContext(() => followRegion(page, { region: 'region', mosque: 'mosque', type: 'type', all }));
  });

  it('keeps the mosque of a stored request and tells its type, also when the region has no list', () => {
    for (const answer of [of([salam]), of(null), failure]) {
      lookups.getMosquesByRegionId.mockReturnValueOnce(answer);
      draw({ region: 'marsa', mosque: noor });
      expect(page.model()).toMatchObject({ mosque: noor, type: 'Friday mosque' });
    }
  });

  it('offers the mosque of a stored request though its region has lost it, until another region is chosen', () => {
    lookups.getMosquesByRegionId.mockReturnValueOnce(failure);
    draw({ region: 'marsa', mosque: salam }, salam);
    expect(offered()).toEqual([salam]);
    TestBed.inject(TranslateService).use('ar');
    TestBed.tick();
    expect(offered()).toEqual([noor, salam]);
    choose('region', 'waha');
    expect(offered()).toEqual([noor]);
  });

  it('reads a list for a preview only when the request does not name its mosque', () => {
    page.isLocked.mockReturnValue(true);
    for (const mosque of [noor, undefined]) draw({ region: 'marsa', mosque });
    expect(lookups.getMosquesByRegionId).not.toHaveBeenCalled();
    draw({ region: 'marsa', mosque: { value: 'noor' } });
    expect(page.model()['mosque']).toEqual(noor);
    page.isLocked.mockReturnValue(false);
  });

  it('clears the mosque and its list at once when the user chooses another region', () => {
    draw({ region: 'marsa', mosque: noor });
    const late = new Subject<OptionItem[]>();
    lookups.getMosquesByRegionId.mockReturnValueOnce(late);
    choose('region', 'waha');
    expect(page.model()).toMatchObject({ mosque: undefined, type: undefined });
    expect(offered()).toEqual([]);

    choose('region', 'marsa');
    late.next([salam]);
    expect(offered()).toEqual([noor]);
    choose('mosque', noor);
    expect(page.model()['type']).toBe('Friday mosque');
  });

  it('offers no mosques when those of another region cannot be read, and the former ones in a new language', () => {
    draw({ region: 'marsa' });
    lookups.getMosquesByRegionId.mockReturnValueOnce(failure);
    TestBed.inject(TranslateService).use('ar');
    TestBed.tick();
    expect(offered()).toEqual([noor]);

    lookups.getMosquesByRegionId.mockReturnValueOnce(failure).mockReturnValueOnce(failure);
    choose('region', 'waha');
    TestBed.inject(TranslateService).use('en');
    TestBed.tick();
    expect(offered()).toEqual([]);
  });

  it('renames the list and the chosen mosque after a language change', () => {
    draw({ region: 'marsa', mosque: noor });
    const arabic = new OptionItem({ value: 'noor', label: 'مسجد النور' });
    lookups.getMosquesByRegionId.mockReturnValueOnce(of([arabic]));
    TestBed.inject(TranslateService).use('ar');
    TestBed.tick();
    expect(offered()).toEqual([arabic]);
    expect(page.model()['mosque']).toEqual(arabic);
  });

  it('keeps the type of the mosque when it cannot be read in another language, but not that of another mosque', () => {
    draw({ region: 'marsa', mosque: noor });
    lookups.getMosquesById.mockReturnValueOnce(failure).mockReturnValueOnce(failure);
    TestBed.inject(TranslateService).use('ar');
    TestBed.tick();
    expect(page.model()['type']).toBe('Friday mosque');
    choose('mosque', salam);
    expect(page.model()['type']).toBeUndefined();
  });

  it('offers all mosques, where a page has them, until a region narrows them', () => {
    all.mockReturnValueOnce(of([noor, salam]));
    draw({});
    expect(offered()).toEqual([noor, salam]);
    choose('region', 'marsa');
    expect(offered()).toEqual([noor]);
  });

  it('lets nobody open the field before its mosques have come', async () => {
    const late = new Subject<OptionItem[]>();
    all.mockReturnValueOnce(late);
    draw({});
    const opened = hasChoices(field('mosque').props).then(offered);
    await new Promise((resolve) => setTimeout(resolve));
    late.next([noor]);
    expect(await opened).toEqual([noor]);
  });

  it('waits for no mosques on a page that has been left, and asks anew when the field is opened', async () => {
    const late = new Subject<OptionItem[]>();
    lookups.getMosquesByRegionId.mockReturnValueOnce(late);
    draw({ region: 'marsa' });
    (TestBed.inject(Router).events as Subject<Event>).next(new NavigationStart(1, '/home'));
    expect(late.observed).toBe(false);
    const opened = hasChoices(field('mosque').props).then(offered);
    await new Promise((resolve) => setTimeout(resolve));
    late.next([noor]);
    expect(await opened).toEqual([noor]);
  });

  it('offers nothing in the next form until a region is chosen', () => {
    const late = new Subject<OptionItem[]>();
    lookups.getMosquesByRegionId.mockReturnValueOnce(late);
    draw({ region: 'marsa' });
    draw({});
    late.next([noor]);
    expect(offered()).toEqual([]);
  });
});
