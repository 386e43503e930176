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

/** The board of an external charity. A member has passport copies and CVs, and can be opened to change him. */
export class Board extends RowList {
  /** Members who were added here, and of whom the back office knows nothing yet. */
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

  /** Whether the fields hold a member of the list. */
  get isEditing(): boolean {
    return !!this.editedMember && this.rows.includes(this.editedMember);
  }

  protected override get isFull(): boolean {
    return !this.isEditing && super.isFull;
  }

  /** The members of a record with their files. They come as two lists, of which only the passport copies expire. */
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

  /** Adds a member, or puts what the fields hold in the place of the open one. */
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

  /** Leads to a file that has not arrived: it belongs to the member in the fields. */
  private showFileError(): boolean {
    const fileError = this.page.findFileError(documentTypes);
    if (fileError) this.showMessage(fileError);
    return !!fileError;
  }

  /** Takes a member into the fields. His files are only left out there: until he is updated, he keeps them. */
  editMember(member: Model) {
    if (member !== this.editedMember) {
      if (!this.isInputComplete()) return;
      this.commitInputWithMessage();
      this.fillFields(member);
    }
    this.page.focusField('boardOfDirectorsEmployeeName');
  }

  private commitInputWithMessage() {
    const previousRows = this.rows;
    this.commitInput();
    if (this.rows === previousRows) return;
    const isAdded = this.rows.length > previousRows.length;
    this.showMessage(isAdded ? ROW_ADDED : ROW_UPDATED);
  }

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

  private replaceMember(member: Model, values: Model): Model {
    const isAdded = this.addedMembers.has(member);
    const updatedMember = { id: member['id'], ...values, isNew: isAdded && member['isNew'] };
    if (isAdded) this.addedMembers.add(updatedMember);
    const rows = this.rows.map((other) => (other === member ? updatedMember : other));
    this.page.patchModel({ [this.config.key]: rows });
    this.clearFields();
    return updatedMember;
  }

  /** Who is on the board already keeps the number and the address that he had. */
  protected override getValidRow(): Model | undefined {
    return super.getValidRow(this.isEditing ? [] : undefined);
  }

  override clearFields() {
    this.editedMember = undefined;
    super.clearFields();
  }

  /** A member who is removed while he is open leaves the fields as well. */
  override async removeRow(member: Model) {
    const wasEditing = this.isEditing;
    await super.removeRow(member);
    const isEditedMemberRemoved = wasEditing && !this.isEditing;
    if (isEditedMemberRemoved) this.clearFields();
  }

  protected override isStoredRow(member: Model): boolean {
    return !this.addedMembers.has(member);
  }

  /** Why the members cannot be sent with these files. Those of the open one stand in the fields. */
  getAttachmentError(): string | undefined {
    const otherMembers = this.toBody().filter((_, index) => this.rows[index] !== this.editedMember);
    const areComplete = otherMembers.every((member) => this.hasRequiredDocuments(member));
    return areComplete ? undefined : `${SUBMIT_MESSAGES}.boardAttachmentsError`;
  }

  private hasRequiredDocuments(member: Model): boolean {
    const isRequired = (documentType: string) =>
      getFiles(member, documentType).length > 0 || !this.isFieldDisabled(documentType);
    const requiredTypes = documentTypes.filter(isRequired);
    const documentIds: string[] = member['documents'];
    const areUploaded = documentIds.every(Boolean);
    return areUploaded && documentIds.length >= requiredTypes.length;
  }

  /** The members as they are sent: each names his files. */
  override toBody(): Model[] {
    return this.rows.map((member) => {
      const passportcopy = getFilesToSubmit(member, 'passportcopy');
      const cv = getFilesToSubmit(member, 'cv');
      const documents = [...passportcopy, ...cv].map(({ guid }) => guid);
      return copyWithChanges(member, { passportcopy, cv, documents });
    });
  }
}

function parseDocumentLists(member: BoardMember): [DocumentRecord[], DocumentRecord[]] {
  const [firstList, secondList] = (member.documents ?? []) as (object[] | null)[];
  const parseList = (files?: object[] | null) => (files ?? []).map((file) => DocumentRecord.fromJS(file));
  return [parseList(firstList), parseList(secondList)];
}

const getFiles = (member: Model, documentType: string): AttachmentEntry[] => member[documentType] ?? [];

const getFilesToSubmit = (member: Model, documentType: string): AttachmentEntry[] =>
  getFiles(member, documentType).map((file) => ({ ...file, uploaded: false }));

/** A copy of a row; that of a record is such a record too. */
const copyWithChanges = (row: Model, changes: Model): Model =>
  Object.assign(Object.create(Object.getPrototypeOf(row)), row, changes);
