import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { momentOf } from '../../../api/core/clock';
import { RegisterModifyExternalCharitysClient } from '../../../api/register-modify-external-charitys';
import { CommonService } from '../../../common/common.service';
import { DialogService } from '../../../common/dialog/dialog.service';
import type { RequestPage } from '../../request-form/request-page';
import { Board } from './board';

it('tells the passport copies of a board member by their expiry date, which a CV has not even where one is written', () => {
  const others = [RegisterModifyExternalCharitysClient, CommonService, DialogService];
  TestBed.configureTestingModule({
    providers: [provideTranslateService(), ...others.map((provide) => ({ provide, useValue: {} }))],
  });
  const page = { rowLists: [] } as unknown as RequestPage;
  const board = TestBed.runInInjectionContext(() => new Board(page));
  const cv = { id: 'cv', expDate: '0001-01-01T00:00:00' };
  const passport = { id: 'passport', expDate: '2030-05-01T00:00:00' };
  for (const documents of [
    [[cv], [passport]],
    [[passport], [cv]],
  ])
    expect(board.read([{ documents } as never])).toMatchObject([
      {
        passportcopy: [{ guid: 'passport', expDate: momentOf(2030, 4, 1) }],
        cv: [{ guid: 'cv', expDate: undefined }],
      },
    ]);
});
