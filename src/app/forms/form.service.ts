import { Injectable } from '@angular/core';
import { toUaeNoon } from '../api/core/uae-time';
import { DocumentRecord, DocumentType, OptionItem } from '../api/shared';
import { FormDefinition, FormField, Model } from './form-definition';

/** One file of an attachment field. */
export interface AttachmentEntry {
  /** Only of a file that was chosen here. */
  file?: File;
  name: string;
  /** The document's identifier; empty while the upload runs and after it failed. */
  guid: string;
  downloadUrl: string;
  /**
   * Says nothing of the upload. It is false where the request names the file among its own documents, such as one that was
   * just chosen, and true where the department has it already, with an earlier permit or with the request itself. It goes
   * along under this name.
   */
  uploaded?: boolean;
  expDate?: Date | string;
  fileSize?: string;
  /** It did not arrive. */
  failed?: boolean;
}

/** What form pages do with definitions and models. */
@Injectable({ providedIn: 'root' })
export class FormService {
  readonly actionNeeded = { New: '1', Renew: '2', Cancel: '3', Modify: '4' } as const;
  readonly postType = { request: 'request', permit: 'permit' } as const;
  readonly requestType = { view: 'view-request', returnForCorrection: 'return-for-correction' } as const;

  /** The definition that a file holds, a fresh one each time. */
  getForm(file: unknown): FormDefinition {
    return structuredClone(file) as FormDefinition;
  }

  /** The first field with this key; groups that have a key of their own are not entered. */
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
    this.setProps(fields, key, { options });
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
    this.setProps(fields, key, { documentConfigurationId, documentConfigurationName });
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

  /** Appends the documents of a stored request to the entries of a file field. */
  setAttachemnts(documents: DocumentRecord[] | undefined, target: AttachmentEntry[], uploaded: boolean) {
    target.push(...toAttachmentEntries(documents, uploaded));
  }

  /** The same day as it is sent. */
  setDateValue(value: Date | string): Date {
    return toUaeNoon(value);
  }

  disableAllFields(groups: FormDefinition = []) {
    for (const { props } of groups.flatMap((group) => group.fieldGroup ?? [])) {
      if (props) props.disabled = true;
    }
  }

  /** Replaces the chosen items of a record by their values. */
  getIdsFromParentObject<T extends object>(record: T, skipKeys: string[] = []): T {
    for (const [key, item] of Object.entries(record)) {
      if (item?.value !== undefined && !skipKeys.includes(key)) (record as Model)[key] = item.value;
    }
    return record;
  }

  private setProps(fields: FormDefinition, key: string, props: object) {
    const field = this.getField(key, fields);
    if (field) Object.assign((field.props ??= {}), props);
  }
}

/** The documents of a stored request, as a file field holds them. */
export const toAttachmentEntries = (documents: DocumentRecord[] | undefined, uploaded: boolean): AttachmentEntry[] =>
  (documents ?? []).map(({ fileName, id, downloadUrl, expDate, documentType }) => {
    const name = fileName?.trim() || documentType?.documentConfigurationName || 'document';
    return { name, guid: id!, downloadUrl: downloadUrl!, expDate, uploaded };
  });

/** Whether a request names a file among its own documents. */
export const isNewAttachment = ({ uploaded }: AttachmentEntry) => uploaded === false;

/** Whether the department has a file already, and is not to get it once more. */
export const isPreviousAttachment = ({ uploaded }: AttachmentEntry) => uploaded === true;

/** The identifiers of the files of one kind or the other. */
export const getAttachmentIds = (entries: AttachmentEntry[] = [], condition: (entry: AttachmentEntry) => boolean) =>
  entries.filter(condition).map(({ guid }) => guid);
