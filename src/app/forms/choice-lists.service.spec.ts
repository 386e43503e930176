/*
 * Checks how choice lists are read from their sources, and how a field recovers when its list
 * could not be read. Stubs replace the lookups client, the common service and the dialogs, so a
 * test can let a single reading fail. The second test follows the path of a form: `load` reads,
 * `offer` gives the result to the fields, and `hasChoices` asks again for what is missing.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { firstValueFrom, Observable, of, throwError } from 'rxjs';
import { LookupsOptionSetItem, LookupsClient } from '../api/lookups';
import { OptionItem } from '../api/shared';
import { CommonService } from '../common/common.service';
import { DialogService } from '../common/dialog/dialog.service';
import { ChoiceListService, hasChoices, nationalities, optionSet } from './choice-lists.service';
import { pickList, row } from './definition';

describe('Choice lists', () => {
  const jordan = new OptionItem({ value: 7, label: 'Jordan' });
  const lookups = {
    getLookups: vi.fn((): Observable<OptionItem[] | null> => of([jordan])),
    getAllTranslatedOptionSetByEntityName: vi.fn(() =>
      of([{ fieldName: 'Gender', dropdownValues: [jordan] }] as LookupsOptionSetItem[]),
    ),
  };
  const dialogs = { error: vi.fn() };
  let lists: ChoiceListService;

  beforeEach(() => {
    // The stubs are shared by all tests, and one test counts the calls of the error dialog.
    vi.clearAllMocks();
    const covered = <T>(question: T) => question;
    TestBed.configureTestingModule({
      providers: [
        provideTranslateService(),
        { provide: LookupsClient, useValue: lookups },
        { provide: CommonService, useValue: { covered } },
        { provide: DialogService, useValue: dialogs },
      ],
    });
    lists = TestBed.inject(ChoiceListService);
  });

  it('come by field, from option sets and from records', async () => {
    // `others` leaves out the text '7' although the value is the number 7, because values are
    // compared as text; its list is empty but present. `typed` differs from the stored name by a
    // blank and a capital. `missing` matches no option set, so its key is absent from the answer.
    const sources = {
      nationality: nationalities,
      country: nationalities,
      gender: optionSet('Gender'),
      others: optionSet('Gender', 'qz_test', '7'),
      typed: optionSet(' gender'),
      missing: optionSet('Other'),
    };
    expect(await firstValueFrom(lists.load(sources, 'qz_test'))).toEqual({
      nationality: [jordan],
      country: [jordan],
      gender: [jordan],
      others: [],
      typed: [jordan],
    });
  });

  it('leave a field its choices when they cannot be read, and are asked for again when it is opened', async () => {
    const fields = [row([pickList('country', '')])];
    const props = fields[0].fieldGroup![0].props!;
    // Only the next reading fails; after that the stub answers with Jordan again.
    const fail = () => lookups.getLookups.mockReturnValueOnce(throwError(() => new Error()));
    const read = async () =>
      lists.offer(fields, { country: nationalities }, await firstValueFrom(lists.load({ country: nationalities })));

    fail();
    await read();
    // The first failure left the field without a list. This one hits the repeated reading inside
    // `hasChoices`, which therefore shows the error and returns false; the call after it succeeds
    // and fills the options.
    fail();
    expect(await hasChoices(props)).toBe(false);
    expect(dialogs.error).toHaveBeenCalledTimes(1);
    expect(await hasChoices(props)).toBe(true);
    expect(props.options).toEqual([jordan]);

    // A failed reading must not empty a field that already has choices.
    fail();
    await read();
    expect(props.options).toEqual([jordan]);
  });
});
