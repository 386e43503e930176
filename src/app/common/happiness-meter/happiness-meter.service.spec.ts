import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { ModalController } from '@ionic/angular';
import { TranslateService } from '@ngx-translate/core';
import { NEVER, Observable, of, throwError } from 'rxjs';
import { AccountOrContactInfo } from '../../api/auth';
import { HappinessMeterClient } from '../../api/happiness-meter';
import { CreateResult } from '../../api/shared';
import { settings } from '../../settings';
import { AuthService } from '../auth/auth.service';
import { CommonService } from '../common.service';
import { DialogService } from '../dialog/dialog.service';
import { Drafts } from '../navigation/drafts';
import { HappinessMeterService } from './happiness-meter.service';
import { getSurveyUrl, SurveyData } from './survey-url';

const target = { name: 'فتوى', code: '6388' };
const createdTransaction = of(new CreateResult({ requestNumber: 'T-1' }));

describe('HappinessMeterService', () => {
  const surveys: SurveyData[] = [];
  const dialogs = { open: vi.fn(), showMessage: vi.fn() };
  const drafts = { findUnsavedForm: vi.fn((): object | undefined => undefined) };
  const common = { replacePage: vi.fn() };

  const openSurvey = async (response: Observable<CreateResult | null>, ...args: [object, boolean]) => {
    TestBed.configureTestingModule({
      providers: [
        { provide: HappinessMeterClient, useValue: { createOrModifyOrRenewRequest: () => response } },
        { provide: DialogService, useValue: dialogs },
        provideRouter([]),
        { provide: CommonService, useValue: common },
        { provide: Drafts, useValue: drafts },
        { provide: TranslateService, useValue: { instant: (key: string) => key.split('.').pop() } },
        {
          provide: AuthService,
          useValue: {
            contact: {
              value: AccountOrContactInfo.fromJS({ emailAddress: 'a+b@example.com', contact: { mobileNumber: '050' } }),
            },
          },
        },
        {
          provide: ModalController,
          useValue: {
            create: async ({ componentProps }: { componentProps: { data: SurveyData } }) => {
              surveys.push(componentProps.data);
              return { present: async () => undefined, onWillDismiss: async () => ({}) };
            },
          },
        },
      ],
    });
    await TestBed.inject(HappinessMeterService).openHappinessMeter(...args);
  };

  beforeEach(() => {
    vi.clearAllMocks();
    surveys.length = 0;
  });

  it('opens the survey after a request, and then asks whether the user wants to submit another request', async () => {
    dialogs.open.mockResolvedValueOnce('onConfirm');
    await openSurvey(createdTransaction, target, false);
    expect(surveys).toMatchObject([{ Type: 'transaction', ServiceCode: '6388', TransactionId: 'T-1', Mobile: '050' }]);
    expect(dialogs.open).toHaveBeenCalledWith(
      expect.objectContaining({ message: 'submiteAnotherForm', confirm: true }),
    );
    expect(common.replacePage).not.toHaveBeenCalled();
  });

  it('opens the dashboard after the survey if the user declines to submit another request, or if they have corrected a request', async () => {
    await openSurvey(createdTransaction, { isGlobal: true, description: 'Another child?' }, false);
    expect(dialogs.open).toHaveBeenCalledWith(expect.objectContaining({ message: 'Another child?' }));
    expect(common.replacePage).toHaveBeenCalledWith('/dashboard');
    TestBed.resetTestingModule();
    await openSurvey(createdTransaction, target, true);
    expect([dialogs.open.mock.calls.length, dialogs.showMessage.mock.calls.length]).toEqual([1, 1]);
    expect(common.replacePage).toHaveBeenCalledTimes(2);
  });

  it.each([of(null), of(new CreateResult()), throwError(() => new Error('no connection'))])(
    'opens no survey if the back office returns no transaction number, but still opens the dashboard after a correction',
    async (response) => {
      await openSurvey(response, target, false);
      expect([surveys, dialogs.open.mock.calls, common.replacePage.mock.calls]).toEqual([[], [], []]);
      TestBed.resetTestingModule();
      await openSurvey(response, target, true);
      expect([surveys, common.replacePage.mock.calls]).toEqual([[], [['/dashboard']]]);
    },
  );

  it('skips the survey if it takes too long to load, or if the user has opened another page or form meanwhile', async () => {
    vi.useFakeTimers();
    const firstSurvey = openSurvey(NEVER, target, true);
    await vi.advanceTimersByTimeAsync(5000);
    await firstSurvey;
    expect(common.replacePage).toHaveBeenCalledExactlyOnceWith('/dashboard');
    TestBed.resetTestingModule();

    const secondSurvey = openSurvey(NEVER, target, true);
    vi.spyOn(TestBed.inject(Router), 'url', 'get').mockReturnValue('/faq');
    await vi.advanceTimersByTimeAsync(5000);
    await secondSurvey;
    vi.useRealTimers();
    TestBed.resetTestingModule();
    drafts.findUnsavedForm.mockReturnValueOnce({});
    await openSurvey(createdTransaction, target, false);
    expect([surveys, common.replacePage.mock.calls.length]).toEqual([[], 1]);
  });

  it('opens the dashboard after the survey if the user cannot submit another request', async () => {
    await openSurvey(createdTransaction, { ...target, isLast: true }, false);
    expect([surveys.length, dialogs.open.mock.calls.length]).toEqual([1, 0]);
    expect(common.replacePage).toHaveBeenCalledExactlyOnceWith('/dashboard');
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
    expect(getSurveyUrl(data, 'en', 'blackTheme', true)).toBe(
      `${settings.survey}?type=transaction&email=a%2Bb%40example.com&username=a%26b&lang=en&serviceCode=1` +
        '&transactionId=2&source=Portal&themecolor=black',
    );
    const app: SurveyData = { Type: 'application', Source: 'Portal', isGlobal: true };
    expect(getSurveyUrl(app, 'ar', 'defaultTheme', true)).toBe(
      `${settings.survey}?type=application&lang=ar&source=LOCAL&themecolor=#175a63`,
    );
  });
});
