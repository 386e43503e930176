import { DocumentRecord } from '../api/shared';
import { AttachmentEntry, toAttachmentEntries } from '../forms/form.service';

/** Converts stored documents to attachments that the request submits again as new documents. */
export const toNewAttachments = (documents?: DocumentRecord[]): AttachmentEntry[] =>
  toAttachmentEntries(documents, false);

/** Marks files as already stored by the department, so that the request does not submit them again. */
export const markAsStoredAttachments = (files: AttachmentEntry[]): AttachmentEntry[] =>
  files.map((file) => ({ ...file, uploaded: true }));

/** Marks files as new, so that the request submits them. */
export const markAsNewAttachments = (files: AttachmentEntry[]): AttachmentEntry[] =>
  files.map((file) => ({ ...file, uploaded: false }));
