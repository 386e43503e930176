import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormGroup } from '@angular/forms';
import { provideTranslateService } from '@ngx-translate/core';
import { createUaeDate } from '../../../api/core/uae-time';
import { RegisterModifyExternalCharitysClient } from '../../../api/register-modify-external-charitys';
import { CommonService } from '../../../common/common.service';
import { DialogService } from '../../../common/dialog/dialog.service';
import { Model } from '../../../forms/form-definition';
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

it('the board of an external charity recognises passport copies by their expiry date', () => {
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
});

it('the board of an external charity saves an edited member only after the passport copy is uploaded', () => {
  const member = { boardOfDirectorsEmployeeName: 'Amina', documents: [[], []] };
  const model = signal<Model>({});
  const form = new FormGroup({});
  const disabledKeys = ['jobTitleOfDirectors', 'phoneNumberOfDirectors', 'emailAddressOfDirectors', 'cv'];
  let fileError: string | undefined;
  const boardMemberList = createBoard({
    focusFirstUploadError: () => fileError,
    model,
    form: () => form,
    fields: () => disabledKeys.map((key) => ({ key, props: { disabled: true } })),
    state: () => ({ modify: true }),
    getOptions: () => undefined,
    focusField: () => undefined,
    patchModel: (values: Model) => model.update((model) => ({ ...model, ...values })),
  });
  model.set({ boardOfDirectorsCooperating: boardMemberList.createMemberRows([member as never]) });
  expect(boardMemberList.getRowCountErrorKey()).toBeUndefined();
  expect(boardMemberList.getMissingDocumentErrorKey()).toContain('boardAttachmentsError');
  boardMemberList.editMember(boardMemberList.rows[0]);
  boardMemberList.addEnteredRow();
  expect(boardMemberList.isEditingMember, 'A board member without a passport copy stays in the form fields.').toBe(
    true,
  );
  fileError = 'forms.labels.uploadFile';
  expect(boardMemberList.validateInputFields(), 'The passport copy is selected but not uploaded yet.').toBe(false);
  expect(boardMemberList.isEditingMember).toBe(true);
  fileError = undefined;
  model.update((values) => ({ ...values, passportcopy: [{ name: 'passport.pdf', guid: 'passport' }] }));
  expect(boardMemberList.validateInputFields(), 'The passport copy is uploaded.').toBe(true);
  expect([boardMemberList.isEditingMember, boardMemberList.getMissingDocumentErrorKey()]).toEqual([true, undefined]);
  boardMemberList.addEnteredRowOnSubmit();
  expect([boardMemberList.isEditingMember, boardMemberList.getMissingDocumentErrorKey()]).toEqual([false, undefined]);
});
