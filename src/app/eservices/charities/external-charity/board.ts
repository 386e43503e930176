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
  toRows(members: BoardMember[] = []): Model[] {
    return members.map((member) => {
      const lists = (member.documents ?? []) as (object[] | null)[];
      const [firstList = [], secondList = []] = lists.map((files) =>
        (files ?? []).map((file) => DocumentRecord.fromJS(file)),
      );
      const [passports, resumes] = firstList[0]?.expDate ? [firstList, secondList] : [secondList, firstList];
      return copyWithChanges(member, {
        passportcopy: toAttachmentEntries(passports, true),
        cv: toAttachmentEntries(resumes, true),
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
      const { rows } = this;
      if (!this.isInputComplete()) return;
      this.commitInput();
      if (this.rows !== rows) this.showMessage(this.rows.length > rows.length ? ROW_ADDED : ROW_UPDATED);
      this.editedMember = member;
      const textValues = Object.keys(this.config.columns).map((key) => [key, member[key]]);
      const files = documentTypes.map((documentType) => [documentType, getFiles(member, documentType)]);
      this.resetFields(Object.fromEntries([...textValues, ...files]));
      retainFiles(this.page.fields(), Object.fromEntries(files));
    }
    this.page.focusField('boardOfDirectorsEmployeeName');
  }

  protected override insertRow(values: Model): Model {
    const member = this.isEditing ? this.editedMember : undefined;
    if (!member) {
      const addedMember = super.insertRow(values);
      this.addedMembers.add(addedMember);
      return addedMember;
    }
    const updatedMember = { id: member['id'], ...values, isNew: this.addedMembers.has(member) && member['isNew'] };
    if (this.addedMembers.has(member)) this.addedMembers.add(updatedMember);
    this.page.patchModel({ [this.config.key]: this.rows.map((other) => (other === member ? updatedMember : other)) });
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
    const { isEditing } = this;
    await super.removeRow(member);
    if (isEditing && !this.isEditing) this.clearFields();
  }

  protected override isStoredRow(member: Model): boolean {
    return !this.addedMembers.has(member);
  }

  /** Why the members cannot be sent with these files. Those of the open one stand in the fields. */
  getAttachmentError(): string | undefined {
    const isComplete = (member: Model) => {
      const requiredDocumentTypes = documentTypes.filter(
        (documentType) => getFiles(member, documentType).length || !this.isFieldDisabled(documentType),
      );
      return member['documents'].length >= requiredDocumentTypes.length && member['documents'].every(Boolean);
    };
    const otherMembers = this.toBody().filter((_, index) => this.rows[index] !== this.editedMember);
    return otherMembers.every(isComplete) ? undefined : `${SUBMIT_MESSAGES}.boardAttachmentsError`;
  }

  /** The members as they are sent: each names his files. */
  override toBody(): Model[] {
    return this.rows.map((member) => {
      const [passportcopy, cv] = documentTypes.map((documentType) =>
        getFiles(member, documentType).map((file) => ({ ...file, uploaded: false })),
      );
      return copyWithChanges(member, { passportcopy, cv, documents: [...passportcopy, ...cv].map(({ guid }) => guid) });
    });
  }
}

const getFiles = (record: Model, documentType: string): AttachmentEntry[] => record[documentType] ?? [];

/** A copy of a row; that of a record is such a record too. */
const copyWithChanges = (row: Model, changes: Model): Model =>
  Object.assign(Object.create(Object.getPrototypeOf(row)), row, changes);
