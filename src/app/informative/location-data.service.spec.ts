import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular';
import { provideTranslateService } from '@ngx-translate/core';
import { firstValueFrom, Subject } from 'rxjs';
import { MosqueRecord } from '../api/mosque';
import { CommonService } from '../common/common.service';
import { PlatformService } from '../device/platform.service';
import { DevicePosition, PositionService } from '../device/position.service';
import { LocationDataService } from './location-data.service';

const here = { latitude: 25.2, longitude: 55.3 };

describe('LocationDataService', () => {
  let location: LocationDataService;
  let positionRequests: Subject<DevicePosition>[];
  let resume: Subject<void>;
  let isAllowed: boolean;
  const toast = vi.fn();
  const position = () => new Promise((found) => location.getCurrentCoordinates().subscribe(found));

  beforeEach(() => {
    vi.useFakeTimers();
    toast.mockReset();
    [positionRequests, resume, isAllowed] = [[], new Subject(), false];
    const position = {
      getCurrentPosition: () => firstValueFrom(positionRequests[positionRequests.push(new Subject()) - 1]),
      hasLocationPermission: async () => isAllowed,
    };
    TestBed.configureTestingModule({
      providers: [provideIonicAngular(), provideTranslateService(), { provide: PositionService, useValue: position }],
    });
    Object.assign(TestBed.inject(PlatformService), { resumeEvents: resume });
    TestBed.inject(CommonService).showMessageBar = toast;
    location = TestBed.inject(LocationDataService);
  });

  afterEach(() => vi.useRealTimers());

  it('emits the last known position first, except after a user action, which needs the current position', async () => {
    const otherPosition = { latitude: 24.5, longitude: 54.4 };
    const results: unknown[] = [];
    const requestPosition = (name: string, options?: { isUserAction: boolean }) =>
      location.getCurrentCoordinates(options).subscribe((position) => results.push([name, position]));
    const takeResults = async () => {
      await vi.advanceTimersByTimeAsync(0);
      return results.splice(0);
    };
    requestPosition('list');
    expect(await takeResults()).toEqual([]);
    positionRequests[0].next(here);
    expect(await takeResults()).toEqual([['list', here]]);

    requestPosition('list');
    requestPosition('press', { isUserAction: true });
    expect(await takeResults()).toEqual([['list', here]]);
    positionRequests[1].next(otherPosition);
    positionRequests[2].next(otherPosition);
    expect(await takeResults()).toEqual([
      ['list', otherPosition],
      ['press', otherPosition],
    ]);

    requestPosition('press', { isUserAction: true });
    await vi.advanceTimersByTimeAsync(10_000);
    expect(await takeResults()).toEqual([['press', otherPosition]]);
    expect(toast).toHaveBeenCalledOnce();
  });

  it('shows an error message after 10 seconds without a position, but still uses a position that arrives later', async () => {
    const result = [position(), position()];
    await vi.advanceTimersByTimeAsync(10_000);
    expect(await Promise.all(result)).toEqual([undefined, undefined]);
    expect(toast).toHaveBeenCalledOnce();

    positionRequests[0].next(here);
    await vi.runAllTimersAsync();
    expect(await position()).toEqual(here);
  });

  it('repeats the error message about a missing position only after a user action', async () => {
    const rejectPosition = async (options?: { isUserAction: boolean }) => {
      const result = firstValueFrom(location.getCurrentCoordinates(options));
      positionRequests.at(-1)!.error('refused');
      expect(await result).toBeUndefined();
      return toast.mock.calls.length;
    };
    expect([
      await rejectPosition(),
      await rejectPosition(),
      await rejectPosition({ isUserAction: true }),
      await rejectPosition(),
    ]).toEqual([1, 1, 2, 2]);
    expect(
      positionRequests,
      'after the user has denied the permission, only a user action may request the position again',
    ).toHaveLength(2);
  });

  it('updates the position when the user returns to the app, unless this would open the permission dialog', async () => {
    const results: unknown[] = [];
    const resumeApp = async () => {
      resume.next();
      await vi.advanceTimersByTimeAsync(0);
      return positionRequests.length;
    };
    location.getCurrentCoordinates().subscribe((position) => results.push(position));
    expect(await resumeApp(), 'the permission dialog itself also resumes the app').toBe(1);
    positionRequests[0].error('refused');
    expect([await resumeApp(), await resumeApp()]).toEqual([1, 1]);
    isAllowed = true;
    expect(await resumeApp()).toBe(2);
    positionRequests[1].next(here);
    await vi.advanceTimersByTimeAsync(0);
    expect(results).toEqual([undefined, here]);
  });

  it('shows no error message after the user has left the page, but stores a position that arrives later', async () => {
    const page = location.getCurrentCoordinates().subscribe();
    page.unsubscribe();
    await vi.advanceTimersByTimeAsync(10_000);
    expect(toast).not.toHaveBeenCalled();
    positionRequests[0].next(here);
    await vi.runAllTimersAsync();
    expect(await position()).toEqual(here);
  });

  it('returns the last mosque if several are equally near, and ignores mosques without a valid position', () => {
    const createMosque = (id: string, rowcoordinates?: unknown, lengthcoordinates?: unknown) =>
      new MosqueRecord({ id, rowcoordinates, lengthcoordinates });
    const far = createMosque('far', 25.3, 55.3);
    const withoutPosition = [
      createMosque('none'),
      createMosque('half', 25.2),
      createMosque('zero', 25.2, 0),
      createMosque('words', '25° N', '55° E'),
    ];
    const twins = [createMosque('one', '25.2', '55.3'), createMosque('two', 25.2, 55.3)];
    expect(location.findNearestMosque([...twins, far, ...withoutPosition], here)?.id).toBe('two');
    expect(location.findNearestMosque(withoutPosition, here)).toBeUndefined();
    expect(location.getDistanceText(twins[0], here)).toBe('0.0\u00a0km');
    expect([location.getDistanceText(withoutPosition[3], here), location.getDistanceText(far)]).toEqual([
      undefined,
      undefined,
    ]);
  });
});
