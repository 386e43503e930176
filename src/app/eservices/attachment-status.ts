import { DocumentRecord } from '../api/shared';
import { AttachmentEntry, toAttachmentEntries } from '../forms/form.service';

/**
 * Converts stored documents to attachments. A request only refers to them, because the department already has the
 * files.
 */
export const toPreviousAttachments = (documents?: DocumentRecord[]): AttachmentEntry[] =>
  toAttachmentEntries(documents, true);

/** Marks files as already stored by the department. A request only refers to such files. */
export const markAsPreviousAttachments = (files: AttachmentEntry[]): AttachmentEntry[] =>
  files.map((file) => ({ ...file, uploaded: true }));

/** Marks files as new, so that the request submits them. */
export const markAsNewAttachments = (files: AttachmentEntry[]): AttachmentEntry[] =>
  files.map((file) => ({ ...file, uploaded: false }));
