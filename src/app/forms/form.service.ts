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

  /** Returns a copy of a form definition from a JSON file, because Formly changes the definition. */
  getForm(file: unknown): FormDefinition {
    return structuredClone(file) as FormDefinition;
  }

  /** Returns the first field with this key. Searches in a group only if the group has no key itself. */
  getField(key: string, fields: FormDefinition): FormField | undefined {
    for (const field of fields) {
      if (field.key === key) return field;
      const isGroupWithoutKey = field.fieldGroup && !field.key;
      const match = isGroupWithoutKey ? this.getField(key, field.fieldGroup!) : undefined;
      if (match) return match;
    }
    return undefined;
  }

  setDropdownValue(fields: FormDefinition, key: string, options: OptionItem[]) {
    this.setFieldProps(fields, key, { options });
  }

  setFileUploadAttachmentConfigValues(fields: FormDefinition, keys: string[], configurations: DocumentType[]) {
    for (const key of keys) {
      const internalName = key.toLowerCase();
      const configuration = configurations.find((one) => one.documentConfigurationInternalName === internalName);
      if (configuration) this.setFileUploadValues(fields, key, configuration);
    }
    return fields;
  }

  setFileUploadValues(fields: FormDefinition, key: string, configuration: DocumentType) {
    const { documentConfigurationId, documentConfigurationName } = configuration;
    this.setFieldProps(fields, key, { documentConfigurationId, documentConfigurationName });
  }

  /** Whether the attachment fields with these keys are filled in and all their uploads are complete. */
  validateAttachments(keys: string[], model: Model, optionalKeys: string[] = []): boolean {
    if (!keys.length) return false;
    return keys.every((key) => {
      const entries = model[key] as AttachmentEntry[] | undefined;
      if (!entries) return optionalKeys.includes(key);
      const isUploading = entries.some(({ guid }) => guid === '');
      return !isUploading;
    });
  }

  getAttachmentsToUpload(entries?: AttachmentEntry[]): string[] {
    return getAttachmentIds(entries, isNewAttachment);
  }

  getPreviousAttachmentsToUpload(entries?: AttachmentEntry[]): string[] {
    return getAttachmentIds(entries, isPreviousAttachment);
  }

  /** Appends the documents of a stored request to the files of an attachment field. */
  setAttachemnts(documents: DocumentRecord[] | undefined, target: AttachmentEntry[], uploaded: boolean) {
    target.push(...toAttachmentEntries(documents, uploaded));
  }

  /** Returns the date with noon as its time, because the API needs dates in this form. */
  setDateValue(value: Date | string): Date {
    return toUaeNoon(value);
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

  private setFieldProps(fields: FormDefinition, key: string, props: object) {
    const field = this.getField(key, fields);
    if (field) Object.assign((field.props ??= {}), props);
  }
}

/** Converts the documents of a stored request to the files of an attachment field. */
export const toAttachmentEntries = (documents: DocumentRecord[] | undefined, uploaded: boolean): AttachmentEntry[] =>
  (documents ?? []).map(({ fileName, id, downloadUrl, expDate, documentType }) => {
    const name = fileName?.trim() || documentType?.documentConfigurationName || 'document';
    return { name, guid: id!, downloadUrl: downloadUrl!, expDate, uploaded };
  });

/** Whether a file is a new document of this request, not a document from an earlier request. */
export const isNewAttachment = ({ uploaded }: AttachmentEntry) => uploaded === false;

/** Whether the department already has the document from an earlier request or permit. */
export const isPreviousAttachment = ({ uploaded }: AttachmentEntry) => uploaded === true;

/** Returns the document IDs of the files that match a condition, such as `isNewAttachment`. */
export const getAttachmentIds = (entries: AttachmentEntry[] = [], condition: (entry: AttachmentEntry) => boolean) =>
  entries.filter(condition).map(({ guid }) => guid);
