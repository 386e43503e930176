import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { EMPTY } from 'rxjs';
import { MosqueClient, MosqueRecord } from '../../api/mosque';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { PositionService } from '../../device/position.service';
import { LocationDataService } from '../location-data.service';
import { ListOfMosquesAndSearchMosquePage } from './list-of-mosques-and-search-mosque.page';

it('the list of mosques updates the distances at each visit, but shows only one error if the position is missing', async () => {
  const getCurrentPosition = vi.fn();
  const showMessageBar = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideTranslateService(),
      { provide: MosqueClient, useValue: { filterMosque: () => EMPTY } },
      {
        provide: CommonService,
        useValue: { showMessageBar, distance: (from: number, _: number, to: number) => to - from },
      },
      { provide: DialogService, useValue: {} },
      { provide: PositionService, useValue: { getCurrentPosition } },
    ],
  });
  const createPage = () => TestBed.runInInjectionContext(() => new ListOfMosquesAndSearchMosquePage());
  const mosque = new MosqueRecord({ rowcoordinates: 25, lengthcoordinates: 55 });
  const visit = async (page: ListOfMosquesAndSearchMosquePage) => {
    page.ionViewWillEnter();
    await new Promise((resolve) => setTimeout(resolve));
    page.ionViewWillLeave();
    return TestBed.inject(LocationDataService).getDistanceText(mosque);
  };

  getCurrentPosition.mockRejectedValue('denied');
  await visit(createPage());
  const page = createPage();
  expect([await visit(page), await visit(page), showMessageBar.mock.calls.length]).toEqual([undefined, undefined, 1]);
  getCurrentPosition.mockResolvedValue({ latitude: 26, longitude: 55 });
  expect(await visit(page)).toBe('1.0\u00a0km');
  getCurrentPosition.mockResolvedValue({ latitude: 28, longitude: 55 });
  expect(await visit(page)).toBe('3.0\u00a0km');
});
