import { inject } from '@angular/core';
import {
  RegisterModifyExternalCharitysBoardOfDirectorsCooperating as BoardMember,
  RegisterModifyExternalCharitysClient,
} from '../../../api/register-modify-external-charitys';
import { DocumentRecord } from '../../../api/shared';
import { Condition, Model } from '../../../forms/form-definition';
import { AttachmentEntry } from '../../../forms/form.service';
import { findFileError, prepareFiles, SubmitError } from '../../../forms/submit-error';
import { toNewAttachments } from '../../attachment-status';
import type { FormPage } from '../../request-form/form-page';
import { RowList } from '../../request-form/row-list';

const SUBMIT_MESSAGES = 'forms.notifications.submit';
const documentTypes = ['passportcopy', 'cv'];
/** Key of the form data that contains the ID of the board member whose data the input fields show. */
const EDITED_MEMBER_ID = 'editedBoardMemberId';

/**
 * List of the board members of an external charity. The user can edit the members and their passport copies and CVs.
 */
export class BoardMemberList extends RowList {
  /** `isRowCountFixed` returns whether the board can have fewer than three members, because the user cannot add any. */
  constructor(page: FormPage, isRowCountFixed: Condition = ({ modify }) => modify) {
    const charities = inject(RegisterModifyExternalCharitysClient);
    super(page, {
      key: 'boardOfDirectorsCooperating',
      titleKey: 'forms.labels.BoardofDirectors',
      columns: {
        boardOfDirectorsEmployeeName: 'forms.labels.fullName',
        jobTitleOfDirectors: 'forms.labels.jobTitle',
        phoneNumberOfDirectors: 'forms.labels.mobileNumber',
        emailAddressOfDirectors: 'forms.labels.email',
      },
      fileFields: documentTypes,
      validatedFields: ['phoneNumberOfDirectors', 'emailAddressOfDirectors'],
      minRows: 3,
      maxRows: 25,
      isRowCountFixed,
      messages: {
        incomplete: 'forms.validations.fillNessacryBoard',
        count: `${SUBMIT_MESSAGES}.employeeError`,
        remove: `${SUBMIT_MESSAGES}.removeEmplyoee`,
      },
      deleteStoredRow: (id) => charities.deletBoardOfDirectors(id),
    });
  }

  /**
   * Board member whose data the input fields show. Undefined while the user enters a new member. The form data contains
   * the ID, so that a restored draft does not add the edited member once more.
   */
  private get editedMember(): Model | undefined {
    const editedId = this.page.model()[EDITED_MEMBER_ID];
    return editedId === undefined ? undefined : this.rows.find(({ id }) => id === editedId);
  }

  get isEditingMember(): boolean {
    return !!this.editedMember;
  }

  protected override get isFull(): boolean {
    return !this.isEditingMember && super.isFull;
  }

  protected override get hasNothingToAdd(): boolean {
    return !this.isEditingMember && super.hasNothingToAdd;
  }

  /** Converts stored board members to rows of the list. The files of a member are in `passportcopy` and `cv`. */
  createMemberRows(storedMembers: BoardMember[] = []): Model[] {
    return storedMembers.map((member) => {
      const { passportCopies, cvs } = getPassportCopiesAndCvs(member);
      const files = { passportcopy: toNewAttachments(passportCopies), cv: toNewAttachments(cvs) };
      // The API would add a member with `isNew` once more, instead of updating it.
      return copyMember(member, { ...files, isNew: false });
    });
  }

  /**
   * Adds the entered board member to the list, or updates the edited one. Returns false and shows an error if the data is
   * invalid or a file is not uploaded yet.
   */
  override addEnteredRow(): boolean {
    // Repeats failed uploads.
    prepareFiles(this.inputFields);
    const fileError = findFileError(this.inputFields);
    if (!fileError) return super.addEnteredRow();
    this.showMessageBar(fileError.messageKey);
    this.fieldFocus.focusField(() => fileError.field);
    return false;
  }

  /** Shows a board member in the input fields. First saves the member that the user has entered there, if any. */
  editMember(member: Model) {
    const isAlreadyOpen = member === this.editedMember;
    if (isAlreadyOpen) return this.focusInputFields();
    // Returns false if the entered member is incomplete or invalid. The user must correct that member first.
    const canEditOtherMember = this.addPendingRow();
    if (!canEditOtherMember) return;
    // `editedMember` finds the member by this ID.
    this.page.patchModel({ [EDITED_MEMBER_ID]: member['id'] });
    this.setInputValues(Object.fromEntries(this.inputFieldKeys.map((key) => [key, member[key]])));
    this.focusInputFields();
  }

  private focusInputFields() {
    this.page.focusField('boardOfDirectorsEmployeeName');
  }

  override clearInputFields() {
    this.page.patchModel({ [EDITED_MEMBER_ID]: undefined });
    super.clearInputFields();
  }

  protected override saveRow(newValues: Model) {
    if (this.editedMember) this.updateMember(this.editedMember, newValues);
    else super.saveRow(newValues);
  }

  /** Replaces a board member in the list by a copy with the values that the user has entered. */
  private updateMember(member: Model, newValues: Model) {
    const { id, isNew } = member;
    const updatedMember = { id, ...newValues, isNew };
    this.setRows(this.rows.map((row) => (row === member ? updatedMember : row)));
    this.clearInputFields();
    this.showMessageBar('forms.validations.itemWasUpdated');
    this.focusRow(updatedMember);
  }

  /** Accepts any phone number and e-mail address for an existing board member. */
  protected override getValidatedFields() {
    return this.isEditingMember ? [] : super.getValidatedFields();
  }

  /** Removes a board member from the list. If the user is editing this member, also clears the input fields. */
  override async removeRowAfterConfirmation(member: Model) {
    const wasEditing = this.isEditingMember;
    await super.removeRowAfterConfirmation(member);
    const isEditedMemberRemoved = wasEditing && !this.isEditingMember;
    if (isEditedMemberRemoved) this.clearInputFields();
  }

  /** Returns an error if the board has too few members, or if a member lacks a passport copy or a CV. */
  override findSubmitError(): SubmitError | undefined {
    return super.findSubmitError() ?? this.findMissingDocument();
  }

  private findMissingDocument(): SubmitError | undefined {
    const isMissing = (member: Model, documentType: string) =>
      !getFiles(member, documentType).length && this.isRequiredInRow(documentType);
    const hasIncompleteMember = this.rows.some((member) => documentTypes.some((type) => isMissing(member, type)));
    return hasIncompleteMember ? { messageKey: `${SUBMIT_MESSAGES}.boardAttachmentsError` } : undefined;
  }

  /**
   * Returns the board members with the IDs of their files in `documents`, as the API expects them. A new member is submitted
   * with the files themselves, too.
   */
  override toRequestBody(): Model[] {
    return this.rows.map((member) => {
      const passportcopy = getFiles(member, 'passportcopy');
      const cv = getFiles(member, 'cv');
      const documents = [...passportcopy, ...cv].map(({ guid }) => guid);
      return copyMember(member, { passportcopy, cv, documents });
    });
  }
}

/** Returns the files of a stored board member. The API returns them in two lists, which can be in either order. */
function getPassportCopiesAndCvs({ documents = [] }: BoardMember) {
  const parseFiles = (files: object[] | null) => (files ?? []).map((file) => DocumentRecord.fromJS(file));
  const lists = (documents as (object[] | null)[]).map(parseFiles);
  const [firstList = [], secondList = []] = lists.filter(({ length }) => length > 0);
  // CVs have no expiry date. Some passport copies have none either, so the second list can contain them without a date.
  const hasPassportCopiesFirst = firstList.some(({ expDate }) => expDate);
  return hasPassportCopiesFirst
    ? { passportCopies: firstList, cvs: secondList }
    : { passportCopies: secondList, cvs: firstList };
}

const getFiles = (member: Model, documentType: string): AttachmentEntry[] => member[documentType] ?? [];

/**
 * Returns a copy of a board member with changed values. Unlike a spread, it keeps the `toJSON()` method of a stored member,
 * which omits `passportcopy` and `cv` from the request body.
 */
const copyMember = (member: Model, changes: Model): Model =>
  Object.assign(Object.create(Object.getPrototypeOf(member)), member, changes);
