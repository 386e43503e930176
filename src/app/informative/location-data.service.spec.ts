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
  let fixes: Subject<DevicePosition>[];
  let resume: Subject<void>;
  let isAllowed: boolean;
  const toast = vi.fn();
  const position = () => new Promise((found) => location.getCurrentCoordinates().subscribe(found));

  beforeEach(() => {
    vi.useFakeTimers();
    toast.mockReset();
    [fixes, resume, isAllowed] = [[], new Subject(), false];
    const position = {
      current: () => firstValueFrom(fixes[fixes.push(new Subject()) - 1]),
      isAllowed: async () => isAllowed,
    };
    TestBed.configureTestingModule({
      providers: [provideIonicAngular(), provideTranslateService(), { provide: PositionService, useValue: position }],
    });
    Object.assign(TestBed.inject(PlatformService), { resume });
    TestBed.inject(CommonService).showMessageBar = toast;
    location = TestBed.inject(LocationDataService);
  });

  afterEach(() => vi.useRealTimers());

  it('tells the known position and then the new one, but a press waits for the new one', async () => {
    const there = { latitude: 24.5, longitude: 54.4 };
    const heard: unknown[] = [];
    const ask = (name: string, options?: { pressed: boolean }) =>
      location.getCurrentCoordinates(options).subscribe((position) => heard.push([name, position]));
    const told = async () => {
      await vi.advanceTimersByTimeAsync(0);
      return heard.splice(0);
    };
    ask('list');
    expect(await told()).toEqual([]);
    fixes[0].next(here);
    expect(await told()).toEqual([['list', here]]);

    ask('list');
    ask('press', { pressed: true });
    expect(await told()).toEqual([['list', here]]);
    fixes[1].next(there);
    fixes[2].next(there);
    expect(await told()).toEqual([
      ['list', there],
      ['press', there],
    ]);

    ask('press', { pressed: true });
    await vi.advanceTimersByTimeAsync(10_000);
    expect(await told()).toEqual([['press', there]]);
    expect(toast).toHaveBeenCalledOnce();
  });

  it('gives up after ten seconds with one message, and still takes a late position', async () => {
    const asked = [position(), position()];
    await vi.advanceTimersByTimeAsync(10_000);
    expect(await Promise.all(asked)).toEqual([undefined, undefined]);
    expect(toast).toHaveBeenCalledOnce();

    fixes[0].next(here);
    await vi.runAllTimersAsync();
    expect(await position()).toEqual(here);
  });

  it('says once that there is no position, and again to whoever presses a button for it', async () => {
    const refused = async (options?: { pressed: boolean }) => {
      const asked = firstValueFrom(location.getCurrentCoordinates(options));
      fixes.at(-1)!.error('refused');
      expect(await asked).toBeUndefined();
      return toast.mock.calls.length;
    };
    expect([await refused(), await refused(), await refused({ pressed: true }), await refused()]).toEqual([1, 1, 2, 2]);
    expect(fixes, 'whoever has refused it is asked again at a press alone').toHaveLength(2);
  });

  it('looks anew when somebody comes back, but asks him for nothing', async () => {
    const heard: unknown[] = [];
    const comeBack = async () => {
      resume.next();
      await vi.advanceTimersByTimeAsync(0);
      return fixes.length;
    };
    location.getCurrentCoordinates().subscribe((position) => heard.push(position));
    expect(await comeBack(), 'from a question of the phone itself').toBe(1);
    fixes[0].error('refused');
    expect([await comeBack(), await comeBack()]).toEqual([1, 1]);
    isAllowed = true;
    expect(await comeBack()).toBe(2);
    fixes[1].next(here);
    await vi.advanceTimersByTimeAsync(0);
    expect(heard).toEqual([undefined, here]);
  });

  it('says nothing to a page that was left, and keeps what it has asked for', async () => {
    const page = location.getCurrentCoordinates().subscribe();
    page.unsubscribe();
    await vi.advanceTimersByTimeAsync(10_000);
    expect(toast).not.toHaveBeenCalled();
    fixes[0].next(here);
    await vi.runAllTimersAsync();
    expect(await position()).toEqual(here);
  });

  it('finds the last of the nearest mosques, and none without a place', () => {
    const at = (id: string, rowcoordinates?: unknown, lengthcoordinates?: unknown) =>
      new MosqueRecord({ id, rowcoordinates, lengthcoordinates });
    const far = at('far', 25.3, 55.3);
    const lost = [at('none'), at('half', 25.2), at('zero', 25.2, 0), at('words', '25° N', '55° E')];
    const twins = [at('one', '25.2', '55.3'), at('two', 25.2, 55.3)];
    expect(location.nearest([...twins, far, ...lost], here)?.id).toBe('two');
    expect(location.nearest(lost, here)).toBeUndefined();
    expect(location.distanceText(twins[0], here)).toBe('0.0\u00a0km');
    expect([location.distanceText(lost[3], here), location.distanceText(far)]).toEqual([undefined, undefined]);
  });
});
