import { DocumentRecord } from '../api/shared';
import { AttachmentEntry, toAttachmentEntries } from '../forms/form.service';

/** Converts stored documents to files that the department already has, so that a request only refers to them. */
export const toPreviousAttachments = (documents?: DocumentRecord[]): AttachmentEntry[] =>
  toAttachmentEntries(documents, true);

/** Marks files as documents that the department already has, so that a request only refers to them. */
export const markAsPreviousAttachments = (files: AttachmentEntry[]): AttachmentEntry[] =>
  files.map((file) => ({ ...file, uploaded: true }));

/** Marks files as new documents of the request. */
export const markAsNewAttachments = (files: AttachmentEntry[]): AttachmentEntry[] =>
  files.map((file) => ({ ...file, uploaded: false }));
