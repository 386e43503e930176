import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { firstValueFrom, Observable, of, throwError } from 'rxjs';
import { LookupsClient, LookupsOptionSetItem } from '../api/lookups';
import { OptionItem } from '../api/shared';
import { CommonService } from '../common/common.service';
import { DialogService } from '../common/dialog/dialog.service';
import { loadMissingOptions, nationalities, OptionListService, optionSet } from './option-lists.service';
import { dropdown, row } from './form-definition';

describe('OptionListService', () => {
  const jordan = new OptionItem({ value: 7, label: 'Jordan' });
  const lookups = {
    getLookups: vi.fn((): Observable<OptionItem[] | null> => of([jordan])),
    getAllTranslatedOptionSetByEntityName: vi.fn(() =>
      of([{ fieldName: null }, { fieldName: 'Gender', dropdownValues: [jordan] }] as unknown as LookupsOptionSetItem[]),
    ),
  };
  const dialogs = { showError: vi.fn() };
  let lists: OptionListService;

  beforeEach(() => {
    vi.clearAllMocks();
    const covered = <T>(question: T) => question;
    TestBed.configureTestingModule({
      providers: [
        provideTranslateService(),
        { provide: LookupsClient, useValue: lookups },
        { provide: CommonService, useValue: { withLoadingOverlay: covered } },
        { provide: DialogService, useValue: dialogs },
      ],
    });
    lists = TestBed.inject(OptionListService);
  });

  it('loads the options of each field and leaves out the lists that fail', async () => {
    const sources = {
      nationality: nationalities,
      country: nationalities,
      gender: optionSet('Gender'),
      others: optionSet('Gender', 'qz_test', '7'),
      typed: optionSet(' gender'),
      missing: optionSet('Other'),
    };
    expect(await firstValueFrom(lists.loadOptions(sources, 'qz_test'))).toEqual({
      nationality: [jordan],
      country: [jordan],
      gender: [jordan],
      others: [],
      typed: [jordan],
    });
  });

  it('keeps the current options if loading fails, and loads them again when the user opens the field', async () => {
    const fields = [row([dropdown('country', '')])];
    const props = fields[0].fieldGroup![0].props!;
    const fail = () => lookups.getLookups.mockReturnValueOnce(throwError(() => new Error()));
    const read = async () =>
      lists.setOptionsOfFields(
        fields,
        { country: nationalities },
        await firstValueFrom(lists.loadOptions({ country: nationalities })),
      );

    fail();
    await read();
    fail();
    expect(await loadMissingOptions(props)).toBe(false);
    expect(dialogs.showError).toHaveBeenCalledTimes(1);
    expect(await loadMissingOptions(props)).toBe(true);
    expect(props.options).toEqual([jordan]);

    fail();
    await read();
    expect(props.options).toEqual([jordan]);
  });
});
