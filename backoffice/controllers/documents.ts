/*
 * Connects the document API to the document store of the back office. The three upload operations
 * share one handler, which decodes the file, stores it and returns the new ID. Later calls use
 * that ID to read the document, attach it to a request or remove it. Document lists start from the
 * IDs kept on a request or an organisation, and `getDocument` then resolves single IDs.
 */
import { DocumentsClient } from '../../src/app/api/documents';
import { createController, HttpError, type ApiCall } from '../controller';
import { findDocumentTypeName, getDocumentTypeRecord, getDocumentTypes } from '../data/document-types';
import type { BackOffice } from '../back-office';

/** Stores an uploaded file. The request body contains the file as a data URL: "data:image/png;base64,iVBORw…". */
function storeUpload({ backOffice, body, origin }: ApiCall<never>) {
  const { fileName, fileContentBase64, configuration, expDate } = body as Record<string, string | undefined> & {
    configuration?: { documentConfigurationId?: string };
  };
  // Keeps what follows the last comma: "data:image/png;base64,AAAA" gives "AAAA", and text without
  // a comma is used whole. A missing file is stored with empty content.
  const base64 = fileContentBase64?.split(',').at(-1) ?? '';
  const { id } = backOffice.documentStore.addDocument({
    fileName: fileName ?? 'file',
    content: Buffer.from(base64, 'base64'),
    type: findDocumentTypeName(configuration?.documentConfigurationId),
    expDate,
  });
  return {
    id,
    documentId: id,
    fileName,
    documentUrl: backOffice.documentStore.toDocumentRecord(id, `${origin}/API`)?.downloadUrl,
  };
}

/**
 * Ends the call with a 404 for an unknown ID, so callers can use the result without checking it.
 */
function getDocument(backOffice: BackOffice, id: string) {
  const document = backOffice.documentStore.findDocument(id);
  if (!document) throw new HttpError(404);
  return document;
}

/** Returns the IDs of the documents that are attached to a request or an organisation. */
const getDocumentIds = (backOffice: BackOffice, id: string) =>
  backOffice.requestStore.all.find((request) => request.id === id)?.documents ??
  backOffice.accounts.find(({ organization }) => organization?.id === id)?.organization?.documents ??
  [];

export const documentsController = createController(DocumentsClient, {
  getDocumentConfiguration: ({ params }) => getDocumentTypes(params.entityLogicalName).map(getDocumentTypeRecord),
  getEmptyDocuments: () => [],
  upload: storeUpload,
  uploadDocumentToServer: storeUpload,
  uploadAttachmentInNotesEntity: storeUpload,
  update({ backOffice, params, body }) {
    const document = getDocument(backOffice, params.documentId);
    // A missing or empty date leaves the stored expiry date unchanged.
    if (body['expDate']) document.expDate = String(body['expDate']);
    return { documentId: document.id, fileName: document.fileName, hasVirus: false };
  },
  deleteAttachment: ({ backOffice, params }) => void backOffice.documentStore.removeDocument(params.documentId),
  deleteAttachmentInNotesEntity: ({ backOffice, params }) =>
    void backOffice.documentStore.removeDocument(params.attachmentId),
  update2({ backOffice, params }) {
    const request = backOffice.requestStore.all.find(({ id }) => id === params.entityId);
    // The optional call skips its argument too, so for an unknown request the document is not even
    // looked up and no 404 occurs.
    request?.documents.push(getDocument(backOffice, params.documentId).id);
  },

  getDocuments: ({ backOffice, params }) => getDocumentIds(backOffice, params.objectId),
  // One ID that is no longer in the store makes the whole call fail with a 404.
  getDocumentsHeader: ({ backOffice, params }) =>
    getDocumentIds(backOffice, params.objectId).map((id) => getDocument(backOffice, id)),
  getDocumentDetails: ({ backOffice, params }) => getDocument(backOffice, params.documentId).id,
  scanQrCode({ backOffice, params }) {
    const request = backOffice.requestStore.all.find(({ permitNumber }) => permitNumber === params.permitNumber);
    // The document attached last is the one returned. An unknown permit number and a request
    // without documents both end in a 400.
    const document = request?.documents.at(-1);
    if (!document) throw new HttpError(400);
    return document;
  },

  getImage: ({ backOffice, params }) => getDocument(backOffice, params.documentId),
  getImage2: ({ backOffice, params }) => getDocument(backOffice, params.documentId),
  replicateDocument: ({ backOffice, params }) => getDocument(backOffice, params.documentId),
  // Only checks that the document exists: `void` drops it from the response, but an unknown ID
  // still gives a 404.
  downloadAttachment: ({ backOffice, params }) => void getDocument(backOffice, params.attachmentId),
  getAttachmentContentInNotesEntity: ({ backOffice, params }) => void getDocument(backOffice, params.attachmentId),
  readFileAsBase64({ backOffice, params }) {
    // Takes the path segment after "documents/", so "/API/documents/abc/content" gives "abc".
    const id = params.url.match(/documents\/([^/]+)/)?.[1];
    return getDocument(backOffice, id ?? '').content.toString('base64');
  },
});
