import { DocumentRecord } from '../api/shared';
import { Model } from '../forms/form-definition';
import { AttachmentEntry, toAttachmentEntries } from '../forms/form.service';

/** Form value for the permit document, which only the department adds. The API still expects a list. */
export const emptyPermitDocument: Model = { permitdocument: [] };

/** Converts stored documents to attachments that are marked as already submitted. */
export const toStoredAttachments = (documents?: DocumentRecord[]): AttachmentEntry[] =>
  toAttachmentEntries(documents, true);

/** Marks files as already stored by the department, so that the request does not submit them again. */
export const markAsStoredAttachments = (files: AttachmentEntry[]): AttachmentEntry[] =>
  files.map((file) => ({ ...file, uploaded: true }));

/** Marks files as new, so that the request submits them. */
export const markAsNewAttachments = (files: AttachmentEntry[]): AttachmentEntry[] =>
  files.map((file) => ({ ...file, uploaded: false }));
