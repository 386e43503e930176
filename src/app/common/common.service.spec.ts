import { TestBed } from '@angular/core/testing';
import { provideIonicAngular, ToastController } from '@ionic/angular';
import { provideTranslateService } from '@ngx-translate/core';
import { firstValueFrom, NEVER, Subject } from 'rxjs';
import { BrowserService } from '../device/browser.service';
import { FileDownloadService } from '../device/file-download.service';
import { settings } from '../settings';
import { CommonService } from './common.service';

const DAY = 86_400_000;

describe('CommonService', () => {
  let common: CommonService;
  // With needsUserActivation set to false, the service takes the path of the phone app. Tests set
  // it to true for the path of a web browser.
  const browser = { needsUserActivation: false, open: vi.fn(), openInDefaultApp: vi.fn(async () => true) };
  const files = {
    canSaveDownloads: true,
    requestStoragePermission: vi.fn(async () => true),
    download: vi.fn(async () => undefined),
  };
  let toasts: { message: string; isOpen: boolean; close: () => void }[];

  beforeEach(() => {
    vi.clearAllMocks();
    browser.needsUserActivation = false;
    toasts = [];
    TestBed.configureTestingModule({
      providers: [
        provideIonicAngular(),
        provideTranslateService(),
        { provide: BrowserService, useValue: browser },
        { provide: FileDownloadService, useValue: files },
        {
          provide: ToastController,
          useValue: {
            create: async ({ message }: { message: string }) => {
              let close = () => undefined as void;
              const closed = new Promise<void>((resolve) => (close = resolve));
              // Closing by a test and dismissing by the service both end here, so the flag and the
              // promise of onDidDismiss() stay in step.
              const toast = { message, isOpen: true, close: () => ((toast.isOpen = false), close()) };
              toasts.push(toast);
              return { present: async () => undefined, dismiss: async () => toast.close(), onDidDismiss: () => closed };
            },
          },
        },
      ],
    });
    common = TestBed.inject(CommonService);
  });

  it('opens an external page once, after the toast about the redirection has closed', async () => {
    // An empty URL returns before the service marks itself as busy, so it must not block the next
    // link.
    await common.openInAppBrowser('');
    common.openInAppBrowserInSystem('https://example.com');
    await expect.poll(() => toasts).toHaveLength(1);
    // The first call still waits for its toast to close, so this one is ignored and returns at
    // once.
    await common.openInAppBrowserInSystem('https://example.com');
    expect([toasts.length, browser.openInDefaultApp.mock.calls]).toEqual([1, []]);
    toasts[0].close();
    await expect.poll(() => browser.openInDefaultApp).toHaveBeenCalledWith('https://example.com');
    expect(browser.open).not.toHaveBeenCalled();
  });

  it('opens a browser tab synchronously during the tap, and only one tab after a double tap', async () => {
    browser.needsUserActivation = true;
    common.openInAppBrowser('www.example.com');
    common.openInAppBrowser('www.example.com');
    // Nothing is awaited before this check, which proves that the tab opens within the tap itself.
    expect(browser.openInDefaultApp.mock.calls).toEqual([['https://www.example.com']]);
    await expect.poll(() => toasts).toHaveLength(1);
    toasts[0].close();
    // Gives pending callbacks time to run, because closing the toast must not open a second tab
    // here.
    await new Promise((resolve) => setTimeout(resolve));
    expect(browser.openInDefaultApp).toHaveBeenCalledOnce();
  });

  it('shows an error message for an invalid link and still opens the next link', async () => {
    for (const needsTap of [true, false]) {
      browser.needsUserActivation = needsTap;
      // This URL has no host, so completing it throws. The service must also clear its busy flag
      // then, or the next link would be ignored.
      await common.openInAppBrowser('http://');
      const toast = toasts.pop();
      expect(toast?.message).toBe('generic-error.text');
      toast?.close();
      common.openInAppBrowser('/chat');
      await expect.poll(() => toasts).toHaveLength(1);
      toasts.pop()!.close();
      // In a web browser, even openInAppBrowser() uses openInDefaultApp(); in the phone app it
      // uses open().
      const openPage = needsTap ? browser.openInDefaultApp : browser.open;
      await expect.poll(() => openPage.mock.calls.splice(0)).toEqual([[`${settings.website}chat`]]);
    }
  });

  it('shows one toast at a time', async () => {
    common.showGenericError();
    common.showMessageBar('Saved');
    // The second toast dismisses the first one, which stays in the list as closed.
    await expect.poll(() => toasts.map(({ isOpen }) => isOpen)).toEqual([false, true]);
  });

  it('downloads a document under its file name and shows whether the download has succeeded', async () => {
    const getMessages = () => toasts.map(({ message }) => message.replace('forms.labels.', ''));
    // The empty name falls back to fileName, which is decoded and loses its folders:
    // "..%2F..%2Fletter%20(1).pdf" becomes "letter (1).pdf".
    await common.downloadFile({ name: '', fileName: '..%2F..%2Fletter%20(1).pdf' }, '/letter');
    expect(files.download).toHaveBeenCalledWith('/letter', 'letter (1).pdf');
    await expect.poll(getMessages).toEqual(['fileIsDownloading', 'fileDownloadedSuccessfully']);

    files.download.mockRejectedValueOnce(new Error('no connection'));
    // A percent sign that starts no valid escape sequence must not make the download fail, so the
    // name stays as it is.
    await common.downloadFile({ name: '100%.pdf' }, '/letter');
    expect(files.download).toHaveBeenLastCalledWith('/letter', '100%.pdf');
    // Skips the two messages of the first download.
    expect(getMessages().slice(2)).toEqual(['fileIsDownloading', 'generic-error.text']);

    files.requestStoragePermission.mockResolvedValueOnce(false);
    await common.downloadFile({ name: 'a.pdf' }, '/letter');
    // Still two calls, because a refused permission ends the method before the download starts.
    expect(files.download).toHaveBeenCalledTimes(2);
    expect(getMessages().at(-1)).toBe('forms.notifications.submit.enableStorage');
  });

  it('ignores a second download of the same document', async () => {
    // Holds one callback per started download, so that the test decides when each one ends.
    const finishDownload: (() => void)[] = [];
    const download = () => new Promise<undefined>((resolve) => finishDownload.push(() => resolve(undefined)));
    files.download.mockImplementationOnce(download).mockImplementationOnce(download);
    const first = common.downloadFile({ name: 'a.pdf' }, '/a');
    common.downloadFile({ name: 'a.pdf' }, '/a');
    await expect.poll(() => finishDownload).toHaveLength(1);
    // Another URL is not blocked, because running downloads are tracked by URL and not by file
    // name.
    common.downloadFile({ name: 'b.pdf' }, '/b');
    await expect.poll(() => finishDownload).toHaveLength(2);
    finishDownload[0]();
    await first;
    expect(files.download.mock.calls).toEqual([
      ['/a', 'a.pdf'],
      ['/b', 'b.pdf'],
    ]);
  });

  it('keeps the loading overlay visible until all API calls have ended', async () => {
    const isOverlayVisible = () => common.loadingChange.value;
    const [first, second] = [new Subject(), new Subject()];
    common.withLoadingOverlay(first).subscribe({ error: () => undefined });
    const subscription = common.withLoadingOverlay(second).subscribe();
    // The overlay counts its tasks: the error lowers the count from 2 to 1, and the unsubscription
    // below lowers it to 0.
    first.error(new Error('no connection'));
    expect(isOverlayVisible()).toBe(true);
    subscription.unsubscribe();
    expect(isOverlayVisible()).toBe(false);
  });

  it('cancels running submits when the session ends, without a result for the page', async () => {
    const onResult = vi.fn();
    // NEVER neither emits nor completes, so only the end of the session can stop this submit.
    common.send(NEVER).then(onResult);
    common.cancelApiCallsAndCloseMenu();
    await new Promise((resolve) => setTimeout(resolve));
    expect(onResult).not.toHaveBeenCalled();
    expect(common.showLoader).toBe(false);
    // An automatic sign-out need not wait for them.
    expect(await firstValueFrom(common.whenSubmitsHaveEnded)).toBeUndefined();
  });

  it('calculates ages and distances', () => {
    const getPastDate = (days: number) => new Date(Date.now() - days * DAY);
    // 18 years are 6574.5 days. One day less gives about 17.997 years, which is rounded down to
    // 17.
    expect(common.calculateAge(getPastDate(18 * 365.25))).toBe(18);
    expect(common.calculateAge(getPastDate(18 * 365.25 - 1))).toBe(17);
    expect(common.distance(24, 54, 24, 54, 'K')).toBeCloseTo(0, 2);
    // One degree of latitude is 60 * 1.1515 = 69.09 miles, and 69.09 * 1.609344 gives 111.19
    // kilometres.
    expect(common.distance(24, 54, 25, 54, 'K')).toBeCloseTo(111.19, 2);
    expect(common.distance(24, 54, 25, 54, 'N')).toBeCloseTo(60 * 1.1515 * 0.8684, 2);
  });

  it('returns the CSS class of a request status and checks records, dates and roles', () => {
    // Unknown codes, null and the number 1 get the default class, because only strings are looked
    // up.
    expect(['1', '2', '266990012', null, 1].map((status) => common.getServiceColor(status))).toEqual([
      'bg-new',
      'bg-completed',
      'bg-default',
      'bg-default',
      'bg-default',
    ]);
    expect([{ a: null, b: '' }, {}, { a: null, b: 'b' }].map((record) => common.checkProperties(record))).toEqual([
      true,
      true,
      false,
    ]);
    // An empty string counts as a value here, unlike in checkProperties().
    expect([{ a: '' }, { a: null }].map((record) => common.checkObjectIfNull(record))).toEqual([true, false]);
    // Has no time zone, so it is parsed as local time and its text contains "01 0001 00:00:00"
    // everywhere.
    const firstDay = new Date('0001-01-01T00:00:00');
    expect([null, firstDay, new Date()].map((date) => common.checkDateIfValid(date))).toEqual([false, false, true]);
    // A missing list of roles admits everyone, while an empty list admits nobody.
    expect([common.checkRole(undefined, '5'), common.checkRole([], '5')]).toEqual([true, false]);
  });
});
