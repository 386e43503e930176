import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormGroup } from '@angular/forms';
import { provideTranslateService } from '@ngx-translate/core';
import { createUaeDate } from '../../../api/core/uae-time';
import { RegisterModifyExternalCharitysClient } from '../../../api/register-modify-external-charitys';
import { CommonService } from '../../../common/common.service';
import { DialogService } from '../../../common/dialog/dialog.service';
import { files, Model, text } from '../../../forms/form-definition';
import type { RequestPage } from '../../request-form/request-page';
import { BoardMemberList } from './board';

function createBoard(page: object) {
  const emptyMocks = [RegisterModifyExternalCharitysClient, DialogService];
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      ...emptyMocks.map((provide) => ({ provide, useValue: {} })),
      { provide: CommonService, useValue: { showMessageBar: () => undefined } },
    ],
  });
  return TestBed.runInInjectionContext(
    () =>
      new BoardMemberList({
        rowLists: [],
        isReadOnly: () => false,
        ...page,
      } as unknown as RequestPage),
  );
}

it('the board of an external charity separates passport copies from CVs', () => {
  const boardMemberList = createBoard({});
  const cv = { id: 'cv', expDate: '0001-01-01T00:00:00' };
  const passport = { id: 'passport', expDate: '2030-05-01T00:00:00' };
  for (const documents of [
    [[cv], [passport]],
    [[passport], [cv]],
  ])
    expect(boardMemberList.createMemberRows([{ documents } as never])).toMatchObject([
      {
        passportcopy: [{ guid: 'passport', expDate: createUaeDate(2030, 4, 1) }],
        cv: [{ guid: 'cv', expDate: undefined }],
      },
    ]);
  const membersWithOneFile = [{ documents: [[], [cv]] }, { documents: [[], [passport]] }] as never[];
  expect(boardMemberList.createMemberRows(membersWithOneFile)).toMatchObject([
    { passportcopy: [], cv: [{ guid: 'cv' }] },
    { passportcopy: [{ guid: 'passport' }], cv: [] },
  ]);
  const undatedPassport = { id: 'undated' };
  const membersWithUndatedPassport = [
    { documents: [[cv], [undatedPassport]] },
    { documents: [[undatedPassport, passport], [cv]] },
  ] as never[];
  expect(boardMemberList.createMemberRows(membersWithUndatedPassport)).toMatchObject([
    { passportcopy: [{ guid: 'undated' }], cv: [{ guid: 'cv' }] },
    { passportcopy: [{ guid: 'undated' }, { guid: 'passport' }], cv: [{ guid: 'cv' }] },
  ]);
});

it('the board of an external charity updates a member only when the member has an uploaded passport copy', () => {
  const documents = [[{ id: 'a' }, { id: 'b' }], []];
  const member = { id: 7, boardOfDirectorsEmployeeName: 'Amina', isNew: true, documents };
  const model = signal<Model>({});
  const form = new FormGroup({});
  const fields = [text('boardOfDirectorsEmployeeName', ''), files('passportcopy', ''), files('cv', '')];
  let fileError: string | undefined;
  fields[1].props!.getFileError = () => fileError;
  const board = createBoard({
    model,
    form: () => form,
    getField: (fieldKey: string) => fields.find(({ key }) => key === fieldKey),
    getOptions: () => undefined,
    focusField: () => undefined,
    patchModel: (values: Model) => model.update((model) => ({ ...model, ...values })),
  });
  board.createInputFields(fields);
  model.set({ boardOfDirectorsCooperating: board.createMemberRows([member as never]) });
  expect(board['findMissingDocument'](), 'Two CVs do not replace the passport copy.').toBeDefined();

  board.editMember(board.rows[0]);
  expect([board.addPendingRow(), board.isEditingMember], 'The passport copy is missing.').toEqual([false, true]);
  model.update((values) => ({ ...values, passportcopy: [{ name: 'passport.pdf', guid: 'passport' }] }));
  fileError = 'forms.labels.uploadFile';
  expect([board.addPendingRow(), board.isEditingMember], 'The upload is not finished.').toEqual([false, true]);
  fileError = undefined;
  expect([board.addPendingRow(), board.isEditingMember]).toEqual([true, false]);
  expect(board.rows).toMatchObject([{ id: 7, isNew: false }]);

  board.editMember(board.rows[0]);
  model.update((values) => ({ ...values, boardOfDirectorsEmployeeName: 'Amina Saleh' }));
  const restoredBoard = TestBed.runInInjectionContext(() => new BoardMemberList(board['page']));
  expect(restoredBoard.addPendingRow()).toBe(true);
  expect(restoredBoard.rows, 'A restored draft does not add the member once more.').toMatchObject([
    { id: 7, boardOfDirectorsEmployeeName: 'Amina Saleh' },
  ]);
  expect(board['findMissingDocument']()).toBeUndefined();
});
