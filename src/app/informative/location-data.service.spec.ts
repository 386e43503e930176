import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular';
import { provideTranslateService } from '@ngx-translate/core';
import { firstValueFrom, Subject } from 'rxjs';
import { MosqueRecord } from '../api/mosque';
import { CommonService } from '../common/common.service';
import { DevicePosition, PositionService } from '../device/position.service';
import { LocationDataService } from './location-data.service';

const here = { latitude: 25.2, longitude: 55.3 };

describe('LocationDataService', () => {
  let location: LocationDataService;
  let fixes: Subject<DevicePosition>[];
  const toast = vi.fn();
  const position = () => new Promise((found) => location.getCurrentCoordinates().subscribe(found));

  beforeEach(() => {
    vi.useFakeTimers();
    toast.mockReset();
    fixes = [];
    const position = { current: () => firstValueFrom(fixes[fixes.push(new Subject()) - 1]) };
    TestBed.configureTestingModule({
      providers: [provideIonicAngular(), provideTranslateService(), { provide: PositionService, useValue: position }],
    });
    TestBed.inject(CommonService).showMessageBar = toast;
    location = TestBed.inject(LocationDataService);
  });

  afterEach(() => vi.useRealTimers());

  it('waits for the first position only, and then keeps the last one', async () => {
    const [list, button] = [position(), position()];
    fixes[0].next(here);
    expect(await Promise.all([list, button])).toEqual([here, here]);

    expect(await position()).toEqual(here);
    fixes[1].error('switched off');
    await vi.runAllTimersAsync();
    expect(toast).toHaveBeenCalledOnce();
    expect(await position()).toEqual(here);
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
