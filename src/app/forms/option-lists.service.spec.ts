import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { defer, firstValueFrom, of, throwError } from 'rxjs';
import { LookupsClient } from '../api/lookups';
import { OptionItem } from '../api/shared';
import { dropdown, row } from './form-definition';
import { nationalities, optionalList, OptionListService, optionSet, withCurrentLabels } from './option-lists.service';

describe('OptionListService', () => {
  const jordan = new OptionItem({ value: 7, label: 'Jordan' });
  const oman = new OptionItem({ value: 8, label: 'Oman' });
  const namelessOman = new OptionItem({ value: 8 });
  const lookups = {
    getLookups: () => of([jordan]),
    getAllTranslatedOptionSetByEntityName: () =>
      of([
        { fieldName: null },
        { fieldName: 'GENDER', dropdownValues: [oman] },
        { fieldName: 'Gender', dropdownValues: [jordan] },
      ]),
  };
  let optionListService: OptionListService;

  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [provideTranslateService(), { provide: LookupsClient, useValue: lookups }],
    });
    optionListService = TestBed.inject(OptionListService);
  });

  it('loads the options of each field, and returns no options for a list that the back office lacks', async () => {
    const logError = vi.spyOn(console, 'error').mockReturnValue();
    const sources = {
      nationality: nationalities,
      gender: optionSet('Gender'),
      similarName: optionSet(' gender'),
      others: optionSet('Gender', 'qz_test', '7'),
      missing: optionSet('Other'),
    };
    expect(await firstValueFrom(optionListService.loadOptions(sources, 'qz_test'))).toEqual({
      nationality: [jordan],
      gender: [jordan],
      similarName: [oman],
      others: [],
      missing: [],
    });
    expect(logError).toHaveBeenCalledExactlyOnceWith('qz_test has no option set "Other".');
  });

  it('shows names in the other language if some are missing, and goes on without them if they fail to load', async () => {
    const arabicOptions = [new OptionItem({ value: 7, label: 'الأردن' }), new OptionItem({ value: 8, label: 'عُمان' })];
    const getLookups = vi.spyOn(lookups, 'getLookups');
    for (const [otherNames, expectedOptions] of [
      [of(arabicOptions), [jordan, arabicOptions[1]]],
      [throwError(() => new Error()), [jordan]],
    ] as const) {
      getLookups.mockReturnValueOnce(of([jordan, namelessOman])).mockReturnValueOnce(otherNames);
      const optionLists = await firstValueFrom(optionListService.loadOptions({ nationalities }));
      expect(optionLists).toEqual({ nationalities: expectedOptions });
    }
  });

  it('repeats a failed call for optional options once, and then returns no options', async () => {
    const failTimes = (failures: number) =>
      optionalList(() => defer(() => (failures-- > 0 ? throwError(() => new Error()) : of([jordan]))));
    const sources = { once: failTimes(1), twice: failTimes(2) };
    expect(await firstValueFrom(optionListService.loadOptions(sources))).toEqual({ once: [jordan], twice: [] });
  });

  it.each([
    ['lacks', [jordan]],
    ['contains without a name', [jordan, namelessOman]],
  ])('keeps the option of a submitted request that the list %s', (_, options) => {
    const fields = [row([dropdown('country', '')])];
    const props = fields[0].fieldGroup![0].props!;
    props['storedValue'] = oman;
    optionListService.setOptionsOfFields(fields, { country: options });
    expect(props.options).toEqual([jordan, oman]);
    expect(withCurrentLabels(oman, options)).toBe(oman);
  });
});
