/*
 * Runs the survey flow against fakes of the back office, the dialog and the modal, and then checks
 * the survey URL on its own. In the flow tests, the response passed to `openSurvey` decides
 * whether a survey opens, and the target decides what it is about and whether a question follows.
 * The two mocks record what the user would have seen.
 */
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { firstValueFrom, NEVER, Observable, of, throwError } from 'rxjs';
import { AccountOrContactInfo } from '../../api/auth';
import { HappinessMeterClient } from '../../api/happiness-meter';
import { CreateResult } from '../../api/shared';
import { settings } from '../../settings';
import { AuthService } from '../auth/auth.service';
import { CommonService } from '../common.service';
import { DialogService } from '../dialog/dialog.service';
import { ModalService } from '../page/modal.service';
import { HappinessMeterService, HappinessMeterTarget } from './happiness-meter.service';
import { getSurveyUrl, SurveyData } from './survey-url';

const service = { name: 'فتوى', code: '6388' };
const createdTransaction = of(new CreateResult({ requestNumber: 'T-1' }));

describe('HappinessMeterService', () => {
  // Without a prepared result, `open` returns undefined. The service reads anything but
  // "onConfirm" as "no".
  const dialogs = { open: vi.fn() };
  const modals = { open: vi.fn() };

  // Configures the test bed and starts the flow. A test that calls this twice must reset the test
  // bed in between, because it cannot be configured again after the first injection. The fake
  // `send` turns each error into undefined, including the one that `firstValueFrom` raises when a
  // response without a number is filtered out. The fake translation returns the last part of the
  // key.
  const openSurvey = (response: Observable<CreateResult | null>, target: HappinessMeterTarget) => {
    const contact = AccountOrContactInfo.fromJS({
      emailAddress: 'a+b@example.com',
      contact: { mobileNumber: '050' },
    });
    TestBed.configureTestingModule({
      providers: [
        provideRouter([]),
        { provide: HappinessMeterClient, useValue: { createOrModifyOrRenewRequest: () => response } },
        {
          provide: CommonService,
          useValue: { send: (call: Observable<unknown>) => firstValueFrom(call).catch(() => undefined) },
        },
        { provide: DialogService, useValue: dialogs },
        { provide: ModalService, useValue: modals },
        { provide: TranslateService, useValue: { instant: (key: string) => key.split('.').pop() } },
        { provide: AuthService, useValue: { contact: { value: contact } } },
      ],
    });
    return TestBed.inject(HappinessMeterService).openHappinessMeter(target);
  };

  // The tests share both mocks, so calls left over from one test would be counted in the next.
  beforeEach(() => vi.clearAllMocks());

  it('shows the survey about a request, and then asks whether the user wants to submit another request', async () => {
    dialogs.open.mockResolvedValueOnce('onConfirm');
    expect(await openSurvey(createdTransaction, service)).toBe('yes');
    const data = { Type: 'transaction', ServiceCode: '6388', TransactionId: 'T-1', Mobile: '050' };
    // The third argument of `open` holds the modal options. `toMatchObject` ignores the email
    // address, the user name and the source.
    expect(modals.open.mock.calls[0][2]).toMatchObject({ componentProps: { data } });
    expect(dialogs.open).toHaveBeenCalledWith(
      expect.objectContaining({ message: 'submiteAnotherForm', confirm: true }),
    );
  });

  it('shows the survey about the app with another question, which the user declines', async () => {
    // The response never arrives, so this passes only because a survey about the app does not wait
    // for the back office.
    expect(await openSurvey(NEVER, { isGlobal: true, description: 'Another child?' })).toBe('no');
    expect(modals.open.mock.calls[0][2]).toMatchObject({ componentProps: { data: { Type: 'application' } } });
    expect(dialogs.open).toHaveBeenCalledWith(expect.objectContaining({ message: 'Another child?' }));
  });

  it('asks nothing after the survey if the user cannot submit another request, or has left the page', async () => {
    expect(await openSurvey(createdTransaction, { ...service, hideConfirmationPopup: true })).toBe('notAsked');
    TestBed.resetTestingModule();
    // The URL changes while the survey is open, so it differs from the one that the service stored
    // before loading.
    modals.open.mockImplementationOnce(async () => {
      vi.spyOn(TestBed.inject(Router), 'url', 'get').mockReturnValue('/faq');
    });
    expect(await openSurvey(createdTransaction, service)).toBe('notAsked');
    expect([modals.open.mock.calls.length, dialogs.open.mock.calls.length]).toEqual([2, 0]);
  });

  it.each([
    ['fails to load', throwError(() => new Error('no connection'))],
    ['has no number', of(new CreateResult())],
    ['takes too long to load', NEVER],
  ])('shows nothing if the survey %s', async (_, response) => {
    // The clock must be fake before the flow starts, because the timeout sets its timer then.
    // Advancing by 5000 ms reaches the limit of the service exactly.
    vi.useFakeTimers();
    const result = openSurvey(response, service);
    await vi.advanceTimersByTimeAsync(5000);
    expect(await result).toBe('notAsked');
    vi.useRealTimers();
    expect([modals.open.mock.calls, dialogs.open.mock.calls]).toEqual([[], []]);
  });
});

describe('getSurveyUrl', () => {
  it('returns the survey URL with encoded parameters in a fixed order, without parameters that have no value', () => {
    const data: SurveyData = {
      Type: 'transaction',
      Email: 'a+b@example.com',
      Username: 'a&b',
      ServiceCode: '1',
      TransactionId: '2',
      Source: 'Portal',
      isGlobal: false,
    };
    // The mobile number is missing from the data and therefore from the URL. The plus sign becomes
    // %2B, since a bare one can be read as a space.
    expect(getSurveyUrl(data, 'en', 'blackTheme', true)).toBe(
      `${settings.survey}?type=transaction&email=a%2Bb%40example.com&username=a%26b&lang=en&serviceCode=1` +
        '&transactionId=2&source=Portal&themecolor=black',
    );
    const app: SurveyData = { Type: 'application', Source: 'Portal', isGlobal: true };
    // For the app, the source comes from the sign-in state, so "Portal" gives way to "LOCAL".
    expect(getSurveyUrl(app, 'ar', 'defaultTheme', true)).toBe(
      `${settings.survey}?type=application&lang=ar&source=LOCAL&themecolor=#175a63`,
    );
  });
});
