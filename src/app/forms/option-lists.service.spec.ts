import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { firstValueFrom, Observable, of } from 'rxjs';
import { LookupsClient, LookupsOptionSetItem } from '../api/lookups';
import { OptionItem } from '../api/shared';
import { nationalities, OptionListService, optionSet } from './option-lists.service';

describe('OptionListService', () => {
  const jordan = new OptionItem({ value: 7, label: 'Jordan' });
  const lookups = {
    getLookups: vi.fn((): Observable<OptionItem[] | null> => of([jordan])),
    getAllTranslatedOptionSetByEntityName: vi.fn(() =>
      of([{ fieldName: null }, { fieldName: 'Gender', dropdownValues: [jordan] }] as unknown as LookupsOptionSetItem[]),
    ),
  };
  let lists: OptionListService;

  beforeEach(() => {
    vi.clearAllMocks();
    TestBed.configureTestingModule({
      providers: [provideTranslateService(), { provide: LookupsClient, useValue: lookups }],
    });
    lists = TestBed.inject(OptionListService);
  });

  it('loads the options of each field, and fails if one of the lists fails', async () => {
    const sources = {
      nationality: nationalities,
      country: nationalities,
      gender: optionSet('Gender'),
      others: optionSet('Gender', 'qz_test', '7'),
      typed: optionSet(' gender'),
    };
    expect(await firstValueFrom(lists.loadOptions(sources, 'qz_test'))).toEqual({
      nationality: [jordan],
      country: [jordan],
      gender: [jordan],
      others: [],
      typed: [jordan],
    });
    await expect(
      firstValueFrom(lists.loadOptions({ ...sources, missing: optionSet('Other') }, 'qz_test')),
    ).rejects.toThrow();
  });
});
