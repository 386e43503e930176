/*
 * Declares the endpoints for attachments and the small result classes that describe their replies.
 * A file usually goes through `upload`, whose reply carries a `documentId`, and then through
 * `update2`, which links that ID to an entity by query parameters alone. Attachments in the notes
 * entity have their own operations, which identify a file by `attachmentId` instead. The result
 * classes must stay above the client, because it reads them while the module loads.
 */
import { Injectable } from '@angular/core';
import {
  client,
  file,
  flag,
  get,
  id,
  list,
  listsByName,
  noResult,
  post,
  put,
  record,
  remove,
  text,
  value,
} from './core';
import { DocumentRecord, DocumentType } from './shared';

/**
 * Both `upload` and `uploadAttachmentInNotesEntity` reply with this class, so a changed field
 * affects both. Keep the `documentId`: `update`, `update2`, `deleteAttachment` and
 * `getDocumentDetails` take a query parameter of that name.
 */
export class UploadResult extends record({
  documentId: id(),
  fileName: text(),
  documentUrl: text(),
}) {}

/**
 * The reply reports a virus as a field, so a caller has to read `hasVirus` as well as wait for the
 * call to finish.
 */
export class DocumentsUpdateResult extends record({
  fileName: text(),
  documentId: id(),
  hasVirus: flag(),
}) {}

/**
 * `getDocumentsHeader` returns these short entries as a plain list, while `getDocuments` takes the
 * same `objectId` but returns `DocumentRecord` lists by name.
 */
export class DocumentsHeaderItem extends record({ id: id(), fileName: text() }) {}

/**
 * The ID is called `id` here and `documentId` in `UploadResult`, so the two upload replies are not
 * interchangeable.
 */
export class DocumentsServerUploadResult extends record({ id: id() }) {}

/**
 * API client for attachments. It uploads, downloads and deletes files, and loads the types of documents that a form
 * needs.
 */
@Injectable({ providedIn: 'root' })
export class DocumentsClient extends client({
  getDocuments: get('/documents/getdocuments', listsByName(DocumentRecord), { query: ['objectId'] }),
  getDocumentsHeader: get('/documents/getdocumentsheader', list(DocumentsHeaderItem), { query: ['objectId'] }),
  getDocumentConfiguration: get('/documents/getdocumentconfiguration', list(DocumentType), {
    query: ['entityLogicalName'],
    isCacheable: true,
  }),
  getEmptyDocuments: get('/documents/getemptydocuments', list(DocumentType), { query: ['objectId', 'serviceId'] }),
  getDocumentDetails: get('/documents/getdocumentdetails', DocumentRecord, { query: ['documentId'] }),
  getImage: get('/documents/{documentId}/media/image', file),
  upload: post('/documents/upload', UploadResult, { query: ['objectType'] }),
  update: post('/documents/update', DocumentsUpdateResult, { query: ['documentId'] }),
  /** Attaches an uploaded document to a request. */
  update2: put('/documents/linkdocument', noResult, {
    query: ['entityLogicalName', 'documentId', 'entityId'],
    body: false,
  }),
  deleteAttachment: remove('/documents/delete', noResult, { query: ['documentId'] }),
  scanQrCode: get('/documents/scanqrcode/{permitNumber}/{entityName}/{recordId}', DocumentRecord, {
    hasBadRequestMessage: true,
  }),
  uploadAttachmentInNotesEntity: post('/documents/uploadattachmentinnotesentity', UploadResult, {
    query: ['objectType', 'objectId'],
  }),
  deleteAttachmentInNotesEntity: remove('/documents/deleteattachmentinnotesentity', noResult, {
    query: ['attachmentId'],
  }),
  getAttachmentContentInNotesEntity: get('/documents/downloadattachmentcontentinnotesentity', noResult, {
    query: ['attachmentId'],
  }),
  downloadAttachment: get('/documents/{attachmentId}/download', noResult),
  uploadDocumentToServer: post('/documents/uploaddocumenttoserver', DocumentsServerUploadResult, {
    query: ['objectType'],
  }),
  readFileAsBase64: get('/documents/readfileasbase64', value(), { query: ['url'] }),
  getImage2: get('/documents/{documentId}/media/document', file),
  replicateDocument: get('/documents/replicatedocument', file, { query: ['documentId'] }),
}) {}
