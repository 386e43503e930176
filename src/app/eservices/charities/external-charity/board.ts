import { inject } from '@angular/core';
import {
  RegisterModifyExternalCharitysBoardOfDirectorsCooperating as BoardMember,
  RegisterModifyExternalCharitysClient,
} from '../../../api/register-modify-external-charitys';
import { DocumentRecord } from '../../../api/shared';
import { Model, retainFiles } from '../../../forms/form-definition';
import { AttachmentEntry, toAttachmentEntries } from '../../../forms/form.service';
import type { FormPage } from '../../request-form/form-page';
import { ROW_ADDED, RowList } from '../../request-form/row-list';

const SUBMIT_MESSAGES = 'forms.notifications.submit';
const ROW_UPDATED = 'forms.validations.itemWasUpdated';
const documentTypes = ['passportcopy', 'cv'];

/** Board members of an external charity. Each member has passport copies and CVs, and can be edited. */
export class Board extends RowList {
  /** Members that the user has added on this page. The back office has not stored them yet. */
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

  /** Whether the form fields contain a member of the list, which the user is editing. */
  get isEditing(): boolean {
    return !!this.editedMember && this.rows.includes(this.editedMember);
  }

  protected override get isFull(): boolean {
    return !this.isEditing && super.isFull;
  }

  /**
   * Converts the stored board members to list rows with their files. The back office returns two unlabelled lists of
   * files; only passport copies have an expiry date.
   */
  createRows(members: BoardMember[] = []): Model[] {
    return members.map((member) => {
      const [firstList, secondList] = parseDocumentLists(member);
      const isPassportListFirst = !!firstList[0]?.expDate;
      return copyWithChanges(member, {
        passportcopy: toAttachmentEntries(isPassportListFirst ? firstList : secondList, true),
        cv: toAttachmentEntries(isPassportListFirst ? secondList : firstList, true),
      });
    });
  }

  /** Adds the member in the form fields to the list, or updates the member that the user is editing. */
  override addRow() {
    if (this.showFileError()) return;
    if (!this.isEditing) return super.addRow();
    const member = this.getValidRow();
    if (!member) return;
    this.focusRow(this.insertRow(member));
    this.showMessage(ROW_UPDATED);
  }

  override isInputComplete(): boolean {
    return !this.showFileError() && super.isInputComplete();
  }

  protected override get hasPendingRow(): boolean {
    return !this.isEditing && super.hasPendingRow;
  }

  /** Shows an error if a file of the edited member is not uploaded yet. Returns whether there is an error. */
  private showFileError(): boolean {
    const fileError = this.page.findFileError(documentTypes);
    if (fileError) this.showMessage(fileError);
    return !!fileError;
  }

  /**
   * Opens a member in the form fields. If the user removes a file there, the stored document remains, because the
   * change only applies after the update.
   */
  editMember(member: Model) {
    if (member !== this.editedMember) {
      if (!this.isInputComplete()) return;
      this.commitInputWithMessage();
      this.fillFields(member);
    }
    this.page.focusField('boardOfDirectorsEmployeeName');
  }

  /** Moves the member in the form fields to the list, and shows a message if the list has changed. */
  private commitInputWithMessage() {
    const previousRows = this.rows;
    this.addPendingRow();
    if (this.rows === previousRows) return;
    const isAdded = this.rows.length > previousRows.length;
    this.showMessage(isAdded ? ROW_ADDED : ROW_UPDATED);
  }

  /** Starts to edit a member: fills the form fields with the member's texts and files. */
  private fillFields(member: Model) {
    this.editedMember = member;
    const textValues = Object.keys(this.config.columns).map((key) => [key, member[key]]);
    const files = documentTypes.map((documentType) => [documentType, getFiles(member, documentType)]);
    this.resetFields(Object.fromEntries([...textValues, ...files]));
    retainFiles(this.page.fields(), Object.fromEntries(files));
  }

  protected override insertRow(values: Model): Model {
    if (this.editedMember && this.isEditing) return this.replaceMember(this.editedMember, values);
    const addedMember = super.insertRow(values);
    this.addedMembers.add(addedMember);
    return addedMember;
  }

  /** Replaces a member of the list with the edited values. */
  private replaceMember(member: Model, values: Model): Model {
    const isAdded = this.addedMembers.has(member);
    const updatedMember = { id: member['id'], ...values, isNew: isAdded && member['isNew'] };
    if (isAdded) this.addedMembers.add(updatedMember);
    const rows = this.rows.map((other) => (other === member ? updatedMember : other));
    this.page.patchModel({ [this.config.key]: rows });
    this.clearFields();
    return updatedMember;
  }

  /**
   * Does not validate the phone number and e-mail address of an existing member, because the member may keep the stored
   * values.
   */
  protected override getValidRow(): Model | undefined {
    return super.getValidRow(this.isEditing ? [] : undefined);
  }

  override clearFields() {
    this.editedMember = undefined;
    super.clearFields();
  }

  /** Also clears the form fields if they contain the removed member. */
  override async removeRow(member: Model) {
    const wasEditing = this.isEditing;
    await super.removeRow(member);
    const isEditedMemberRemoved = wasEditing && !this.isEditing;
    if (isEditedMemberRemoved) this.clearFields();
  }

  protected override isStoredRow(member: Model): boolean {
    return !this.addedMembers.has(member);
  }

  /**
   * Returns the translation key of an error if a member lacks a document. Skips the edited member, because the form
   * fields validate its files.
   */
  getAttachmentError(): string | undefined {
    const otherMembers = this.toBody().filter((_, index) => this.rows[index] !== this.editedMember);
    const areComplete = otherMembers.every((member) => this.hasRequiredDocuments(member));
    return areComplete ? undefined : `${SUBMIT_MESSAGES}.boardAttachmentsError`;
  }

  /** Whether a member has a document of each required type. A type is optional if its field is disabled and empty. */
  private hasRequiredDocuments(member: Model): boolean {
    const isRequired = (documentType: string) =>
      getFiles(member, documentType).length > 0 || !this.isFieldDisabled(documentType);
    const requiredTypes = documentTypes.filter(isRequired);
    const documentIds: string[] = member['documents'];
    const areUploaded = documentIds.every(Boolean);
    return areUploaded && documentIds.length >= requiredTypes.length;
  }

  /** Converts the rows to the request body, in which each member has a list of document IDs. */
  override toBody(): Model[] {
    return this.rows.map((member) => {
      const passportcopy = getFilesToSubmit(member, 'passportcopy');
      const cv = getFilesToSubmit(member, 'cv');
      const documents = [...passportcopy, ...cv].map(({ guid }) => guid);
      return copyWithChanges(member, { passportcopy, cv, documents });
    });
  }
}

/** Returns the two lists of files that the back office stores for a board member. */
function parseDocumentLists(member: BoardMember): [DocumentRecord[], DocumentRecord[]] {
  const [firstList, secondList] = (member.documents ?? []) as (object[] | null)[];
  const parseList = (files?: object[] | null) => (files ?? []).map((file) => DocumentRecord.fromJS(file));
  return [parseList(firstList), parseList(secondList)];
}

const getFiles = (member: Model, documentType: string): AttachmentEntry[] => member[documentType] ?? [];

/** Returns the files of a member, marked as new files of this request. */
const getFilesToSubmit = (member: Model, documentType: string): AttachmentEntry[] =>
  getFiles(member, documentType).map((file) => ({ ...file, uploaded: false }));

/**
 * Returns a changed copy of a row. The copy keeps the class of the row, because records serialize their own properties.
 */
const copyWithChanges = (row: Model, changes: Model): Model =>
  Object.assign(Object.create(Object.getPrototypeOf(row)), row, changes);
