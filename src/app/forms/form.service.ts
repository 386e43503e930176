import { Injectable } from '@angular/core';
import { toUaeNoon } from '../api/core/uae-time';
import { DocumentRecord, DocumentType, OptionItem } from '../api/shared';
import { FormDefinition, FormField, Model } from './form-definition';

/** A file in an attachment field. */
export interface AttachmentEntry {
  /** The selected file. Undefined if the file comes from a stored request. */
  file?: File;
  name: string;
  /** ID of the uploaded document. Empty while the upload is running and after it has failed. */
  guid: string;
  downloadUrl: string;
  /**
   * Whether the department already has the document from an earlier request. The name of this API field misleads: it is
   * false for files that the user has just uploaded.
   */
  uploaded?: boolean;
  expDate?: Date | string;
  fileSize?: string;
  /** Whether the upload has failed. */
  failed?: boolean;
}

/** Helper functions for pages with a form. */
@Injectable({ providedIn: 'root' })
export class FormService {
  readonly actionNeeded = { New: '1', Renew: '2', Cancel: '3', Modify: '4' } as const;
  readonly postType = { request: 'request', permit: 'permit' } as const;
  readonly requestType = { view: 'view-request', returnForCorrection: 'return-for-correction' } as const;

  /** Returns a copy of a form definition, because Formly changes the definition. */
  getForm(definitionFile: unknown): FormDefinition {
    return structuredClone(definitionFile) as FormDefinition;
  }

  /**
   * Returns the first field with this key. Skips groups that have a key themselves, because Formly stores the values of their
   * fields in a separate object.
   */
  getField(fieldKey: string, fields: FormDefinition): FormField | undefined {
    for (const field of fields) {
      if (field.key === fieldKey) return field;
      const isGroupWithoutKey = field.fieldGroup && !field.key;
      const match = isGroupWithoutKey ? this.getField(fieldKey, field.fieldGroup!) : undefined;
      if (match) return match;
    }
    return undefined;
  }

  setDropdownValue(fields: FormDefinition, fieldKey: string, options: OptionItem[]) {
    this.setFieldProps(fields, fieldKey, { options });
  }

  /** Sets the document types of the attachment fields with the given keys. Changes and returns the given fields. */
  setFileUploadAttachmentConfigValues(fields: FormDefinition, fieldKeys: string[], documentTypes: DocumentType[]) {
    for (const fieldKey of fieldKeys) {
      const documentType = findDocumentType(fieldKey, documentTypes);
      if (documentType) this.setFileUploadValues(fields, fieldKey, documentType);
    }
    return fields;
  }

  /** Sets the document type of an attachment field. */
  setFileUploadValues(fields: FormDefinition, fieldKey: string, documentType: DocumentType) {
    const { documentConfigurationId, documentConfigurationName } = documentType;
    this.setFieldProps(fields, fieldKey, { documentConfigurationId, documentConfigurationName });
  }

  /**
   * Whether the attachments of a form are complete: all files are uploaded, and only the fields in `optionalKeys` have
   * no value. An empty list counts as a value. Returns false if `fieldKeys` is empty.
   */
  validateAttachments(fieldKeys: string[], model: Model, optionalKeys: string[] = []): boolean {
    const isComplete = (fieldKey: string) => {
      const files: AttachmentEntry[] | undefined = model[fieldKey];
      return files ? files.every(isUploaded) : optionalKeys.includes(fieldKey);
    };
    return fieldKeys.length > 0 && fieldKeys.every(isComplete);
  }

  getAttachmentsToUpload(entries?: AttachmentEntry[]): string[] {
    return getAttachmentIds(entries, isNewAttachment);
  }

  getPreviousAttachmentsToUpload(entries?: AttachmentEntry[]): string[] {
    return getAttachmentIds(entries, isPreviousAttachment);
  }

  /** Adds the documents of a stored request to `fieldEntries`, the files of an attachment field. */
  setAttachemnts(storedDocuments: DocumentRecord[] | undefined, fieldEntries: AttachmentEntry[], uploaded: boolean) {
    fieldEntries.push(...toAttachmentEntries(storedDocuments, uploaded));
  }

  /** Sets the time of a date to noon, because the API expects this time in date fields. */
  setDateValue(date: Date | string): Date {
    return toUaeNoon(date);
  }

  disableAllFields(groups: FormDefinition = []) {
    for (const { props } of groups.flatMap((group) => group.fieldGroup ?? [])) {
      if (props) props.disabled = true;
    }
  }

  /** Replaces each selected option in a record by its value, because the API needs only the value. */
  getIdsFromParentObject<T extends object>(record: T, skipKeys: string[] = []): T {
    for (const [key, item] of Object.entries(record)) {
      if (item?.value !== undefined && !skipKeys.includes(key)) (record as Model)[key] = item.value;
    }
    return record;
  }

  private setFieldProps(fields: FormDefinition, fieldKey: string, props: object) {
    const field = this.getField(fieldKey, fields);
    if (field) Object.assign((field.props ??= {}), props);
  }
}

/** Converts the documents of a stored request to the files of an attachment field. */
export const toAttachmentEntries = (documents: DocumentRecord[] | undefined, uploaded: boolean): AttachmentEntry[] =>
  (documents ?? []).map(({ fileName, id, downloadUrl, expDate, documentType }) => {
    const name = fileName?.trim() || documentType?.documentConfigurationName || 'document';
    return { name, guid: id!, downloadUrl: downloadUrl!, expDate, uploaded };
  });

/** Finds the document type of an attachment field. The key of the field is also the name of its document type. */
export const findDocumentType = (fieldKey: string, documentTypes: DocumentType[] | null) =>
  documentTypes?.find((type) => type.documentConfigurationInternalName === fieldKey.toLowerCase());

/** Whether the upload of a file is complete. Only then the file has a document ID. */
const isUploaded = ({ guid }: AttachmentEntry) => !!guid;

/** Whether a file is a new document of this request, not a document from an earlier request. */
export const isNewAttachment = ({ uploaded }: AttachmentEntry) => uploaded === false;

/** Whether the department already has the document from an earlier request or permit. */
export const isPreviousAttachment = ({ uploaded }: AttachmentEntry) => uploaded === true;

/** Returns the document IDs of the files that match a condition, such as `isNewAttachment`. */
export const getAttachmentIds = (entries: AttachmentEntry[] = [], condition: (entry: AttachmentEntry) => boolean) =>
  entries.filter(condition).map(({ guid }) => guid);
