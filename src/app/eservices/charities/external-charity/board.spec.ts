import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormGroup } from '@angular/forms';
import { provideTranslateService } from '@ngx-translate/core';
import { momentOf } from '../../../api/core/clock';
import { RegisterModifyExternalCharitysClient } from '../../../api/register-modify-external-charitys';
import { CommonService } from '../../../common/common.service';
import { DialogService } from '../../../common/dialog/dialog.service';
import { Model } from '../../../forms/definition';
import type { RequestPage } from '../../request-form/request-page';
import { Board } from './board';

function boardOf(page: object) {
  const others = [RegisterModifyExternalCharitysClient, DialogService];
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      ...others.map((provide) => ({ provide, useValue: {} })),
      { provide: CommonService, useValue: { showMessageBar: () => undefined } },
    ],
  });
  return TestBed.runInInjectionContext(
    () =>
      new Board({
        rowLists: [],
        isLocked: () => false,
        ...page,
      } as unknown as RequestPage),
  );
}

it('tells the passport copies of a board member by their expiry date, which a CV has not even where one is written', () => {
  const board = boardOf({});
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

it('asks nobody for what is locked, and keeps a member open until his files have arrived', () => {
  const member = { boardOfDirectorsEmployeeName: 'Amina', documents: [[], []] };
  const model = signal<Model>({});
  const form = new FormGroup({});
  const locked = ['jobTitleOfDirectors', 'phoneNumberOfDirectors', 'emailAddressOfDirectors', 'cv'];
  let waiting: string | undefined;
  const board = boardOf({
    checkFiles: () => waiting,
    model,
    form: () => form,
    fields: () => locked.map((key) => ({ key, props: { disabled: true } })),
    state: () => ({ modify: true }),
    choicesOf: () => undefined,
    leadTo: () => undefined,
    fill: (values: Model) => model.update((former) => ({ ...former, ...values })),
  });
  model.set({ boardOfDirectorsCooperating: board.read([member as never]) });
  expect(board.objection()).toBeUndefined();
  expect(board.filesObjection()).toContain('boardAttachmentsError');
  board.open(board.rows[0]);
  board.add();
  expect(board.isOpen, 'The passport copy can be added.').toBe(true);
  waiting = 'forms.labels.uploadFile';
  expect(board.isWhole(), 'It has been chosen, but not uploaded.').toBe(false);
  expect(board.isOpen).toBe(true);
  waiting = undefined;
  model.update((held) => ({ ...held, passportcopy: [{ name: 'passport.pdf', guid: 'passport' }] }));
  expect(board.isWhole(), 'It goes along with the request.').toBe(true);
  expect([board.isOpen, board.filesObjection()]).toEqual([true, undefined]);
  board.settle();
  expect([board.isOpen, board.filesObjection()]).toEqual([false, undefined]);
});
