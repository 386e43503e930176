import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular';
import { provideTranslateService } from '@ngx-translate/core';
import { firstValueFrom, Subject } from 'rxjs';
import { MosqueRecord } from '../api/mosque';
import { DevicePosition, PositionService } from '../device/position.service';
import { LocationDataService } from './location-data.service';

const here = { latitude: 25.2, longitude: 55.3 };

describe('LocationDataService', () => {
  let location: LocationDataService;
  let positions: Subject<DevicePosition>;

  beforeEach(() => {
    vi.useFakeTimers();
    const getCurrentPosition = () => firstValueFrom((positions = new Subject()));
    TestBed.configureTestingModule({
      providers: [
        provideIonicAngular(),
        provideTranslateService(),
        { provide: PositionService, useValue: { getCurrentPosition } },
      ],
    });
    location = TestBed.inject(LocationDataService);
  });

  afterEach(() => vi.useRealTimers());

  it('resolves after 10 seconds without a position, but still uses a position that arrives later', async () => {
    const result = location.getCurrentCoordinates();
    await vi.advanceTimersByTimeAsync(10_000);
    expect(await result).toBeUndefined();
    positions.next(here);
    await vi.runAllTimersAsync();
    expect(location.position()).toEqual(here);

    const nextResult = location.getCurrentCoordinates();
    positions.error('denied');
    expect(await nextResult).toEqual(here);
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
    expect(location.getDistanceText(far)).toBeUndefined();
    location.position.set(here);
    expect([twins[0], withoutPosition[3]].map((mosque) => location.getDistanceText(mosque))).toEqual([
      '0.0\u00a0km',
      undefined,
    ]);
  });
});
