import { inject } from '@angular/core';
import {
  RegisterModifyExternalCharitysBoardOfDirectorsCooperating as BoardMember,
  RegisterModifyExternalCharitysClient,
} from '../../../api/register-modify-external-charitys';
import { DocumentRecord } from '../../../api/shared';
import { Model, retainFiles } from '../../../forms/form-definition';
import { AttachmentEntry } from '../../../forms/form.service';
import { markAsNewAttachments, toPreviousAttachments } from '../../attachment-status';
import type { FormPage } from '../../request-form/form-page';
import { ROW_ADDED, RowList } from '../../request-form/row-list';

const SUBMIT_MESSAGES = 'forms.notifications.submit';
const ROW_UPDATED = 'forms.validations.itemWasUpdated';
const documentTypes = ['passportcopy', 'cv'];

/**
 * List of the board members of an external charity. The user can edit the members and their passport copies and CVs.
 */
export class BoardMemberList extends RowList {
  /** Board members that the user has added and not submitted yet. */
  private readonly addedMembers = new WeakSet<Model>();
  private editedMember?: Model;

  constructor(page: FormPage) {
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
      isFixed: ({ modify }) => modify,
      messages: {
        incomplete: 'forms.validations.fillNessacryBoard',
        count: `${SUBMIT_MESSAGES}.employeeError`,
        remove: `${SUBMIT_MESSAGES}.removeEmplyoee`,
      },
      isNew: (mode) => mode === 'correction',
      deleteStoredRow: (id) => charities.deletBoardOfDirectors(id),
    });
  }

  get isEditingMember(): boolean {
    return !!this.editedMember && this.rows.includes(this.editedMember);
  }

  protected override get isFull(): boolean {
    return !this.isEditingMember && super.isFull;
  }

  /** Converts stored board members to rows of the list. Each row contains the member's passport copies and CVs. */
  createMemberRows(storedMembers: BoardMember[] = []): Model[] {
    return storedMembers.map((member) => {
      const [firstList, secondList] = parseDocumentLists(member);
      // Only passport copies have an expiry date.
      const isPassportListFirst = !!firstList[0]?.expDate;
      const passportCopies = isPassportListFirst ? firstList : secondList;
      const cvs = isPassportListFirst ? secondList : firstList;
      return copyWithChanges(member, {
        passportcopy: toPreviousAttachments(passportCopies),
        cv: toPreviousAttachments(cvs),
      });
    });
  }

  /** Saves the form fields as a new board member, or updates the member that the user is editing. */
  override addEnteredRow() {
    if (!this.validateFileUploads()) return;
    if (!this.isEditingMember) {
      super.addEnteredRow();
      return;
    }
    const newValues = this.getValidRowOrShowError();
    if (!newValues) return;
    const updatedMember = this.insertRow(newValues);
    this.focusRow(updatedMember);
    this.showMessageBar(ROW_UPDATED);
  }

  override validateInputFields(): boolean {
    return this.validateFileUploads() && super.validateInputFields();
  }

  protected override get hasEnteredNewRow(): boolean {
    return !this.isEditingMember && super.hasEnteredNewRow;
  }

  /** Returns whether all files in the form fields are uploaded. If not, shows an error message. */
  private validateFileUploads(): boolean {
    const uploadError = this.page.focusFirstUploadError(documentTypes);
    if (uploadError) this.showMessageBar(uploadError);
    return !uploadError;
  }

  /** Shows a board member in the form fields, so that the user can edit the data. */
  editMember(member: Model) {
    const isAlreadyOpen = member === this.editedMember;
    if (!isAlreadyOpen) {
      if (!this.validateInputFields()) return;
      this.saveEnteredMember();
      this.fillInputFields(member);
    }
    this.page.focusField('boardOfDirectorsEmployeeName');
  }

  private saveEnteredMember() {
    const previousRows = this.rows;
    this.addEnteredRowOnSubmit();
    const hasListChanged = this.rows !== previousRows;
    if (!hasListChanged) return;
    const isMemberAdded = this.rows.length > previousRows.length;
    this.showMessageBar(isMemberAdded ? ROW_ADDED : ROW_UPDATED);
  }

  /** Fills the form fields with the texts and files of a board member. */
  private fillInputFields(member: Model) {
    this.editedMember = member;
    const textKeys = Object.keys(this.config.columns);
    const texts: Model = Object.fromEntries(textKeys.map((key) => [key, member[key]]));
    const files: Model = Object.fromEntries(documentTypes.map((key) => [key, getFiles(member, key)]));
    this.setInputFieldValues({ ...texts, ...files });
    // Keeps removed files on the server, because the user may discard the changes.
    retainFiles(this.page.fields(), files);
  }

  protected override insertRow(newMember: Model): Model {
    if (this.editedMember && this.isEditingMember) return this.replaceMember(this.editedMember, newMember);
    const addedMember = super.insertRow(newMember);
    this.addedMembers.add(addedMember);
    return addedMember;
  }

  /** Replaces a board member in the list with a copy that has the new values. Returns the copy. */
  private replaceMember(oldMember: Model, newValues: Model): Model {
    const isUnstored = this.addedMembers.has(oldMember);
    const isNew = isUnstored && oldMember['isNew'];
    const updatedMember = { id: oldMember['id'], ...newValues, isNew };
    if (isUnstored) this.addedMembers.add(updatedMember);
    const updatedRows = this.rows.map((row) => (row === oldMember ? updatedMember : row));
    this.page.patchModel({ [this.config.key]: updatedRows });
    this.clearInputFields();
    return updatedMember;
  }

  /**
   * Returns the board member that the user has entered, or shows an error. For an existing member, does not validate
   * the phone number and the e-mail address.
   */
  protected override getValidRowOrShowError(): Model | undefined {
    return super.getValidRowOrShowError(this.isEditingMember ? [] : undefined);
  }

  override clearInputFields() {
    this.editedMember = undefined;
    super.clearInputFields();
  }

  /** Removes a board member from the list. If the user is editing this member, also clears the form fields. */
  override async removeRowAfterConfirmation(member: Model) {
    const wasEditing = this.isEditingMember;
    await super.removeRowAfterConfirmation(member);
    const isEditedMemberRemoved = wasEditing && !this.isEditingMember;
    if (isEditedMemberRemoved) this.clearInputFields();
  }

  protected override isStoredRow(member: Model): boolean {
    return !this.addedMembers.has(member);
  }

  /**
   * Returns an error if a board member in the list lacks a passport copy or CV. Does not check the member that the user
   * is editing.
   */
  getMissingDocumentErrorKey(): string | undefined {
    const closedMembers = this.toRequestBody().filter((_, index) => this.rows[index] !== this.editedMember);
    const areComplete = closedMembers.every((member) => this.hasRequiredDocuments(member));
    return areComplete ? undefined : `${SUBMIT_MESSAGES}.boardAttachmentsError`;
  }

  /** Whether a board member has enough documents, and all of them are uploaded. */
  private hasRequiredDocuments(member: Model): boolean {
    const isRequired = (documentType: string) => {
      const hasFile = getFiles(member, documentType).length > 0;
      // A disabled field needs no file, because the user cannot upload one.
      return hasFile || !this.isFieldDisabled(documentType);
    };
    const requiredTypes = documentTypes.filter(isRequired);
    const documentIds: string[] = member['documents'];
    const areAllUploaded = documentIds.every(Boolean);
    return areAllUploaded && documentIds.length >= requiredTypes.length;
  }

  override toRequestBody(): Model[] {
    return this.rows.map((member) => {
      const passportcopy = getFilesToSubmit(member, 'passportcopy');
      const cv = getFilesToSubmit(member, 'cv');
      const documents = [...passportcopy, ...cv].map(({ guid }) => guid);
      return copyWithChanges(member, { passportcopy, cv, documents });
    });
  }
}

/** Returns the two document lists of a board member. One list has the passport copies, the other the CVs. */
function parseDocumentLists(member: BoardMember): [DocumentRecord[], DocumentRecord[]] {
  const [firstList, secondList] = (member.documents ?? []) as (object[] | null)[];
  const parseList = (files?: object[] | null) => (files ?? []).map((file) => DocumentRecord.fromJS(file));
  return [parseList(firstList), parseList(secondList)];
}

const getFiles = (member: Model, documentType: string): AttachmentEntry[] => member[documentType] ?? [];

/** Returns the files of a board member. Marks them as new, so that the request submits them. */
const getFilesToSubmit = (member: Model, documentType: string): AttachmentEntry[] =>
  markAsNewAttachments(getFiles(member, documentType));

/** Returns a copy of a row with changed values. Keeps the class of the row, because this class serializes the row. */
const copyWithChanges = (row: Model, changes: Model): Model =>
  Object.assign(Object.create(Object.getPrototypeOf(row)), row, changes);
