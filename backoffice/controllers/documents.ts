import { DocumentsClient } from '../../src/app/api/documents';
import { controller, Failure, type Call } from '../call';
import { kindById, kindByName, kindsOf } from '../data/files';
import type { Office } from '../office';

/** Keeps a file that came as a data URL inside JSON. */
function keep({ office, body, host }: Call<never>) {
  const { fileName, fileContentBase64, configuration, expDate } = body as Record<string, string | undefined> & {
    configuration?: { documentConfigurationId?: string };
  };
  const { id } = office.documents.add({
    fileName: fileName ?? 'file',
    content: Buffer.from(fileContentBase64?.split(',').at(-1) ?? '', 'base64'),
    kind: kindById(configuration?.documentConfigurationId),
    expDate,
  });
  return { id, documentId: id, fileName, documentUrl: office.documents.record(id, `${host}/API`)?.downloadUrl };
}

function file(office: Office, id: string) {
  const document = office.documents.find(id);
  if (!document) throw new Failure(404);
  return document;
}

/** The documents of a request or an organisation. */
const documentsOf = (office: Office, id: string) =>
  office.requests.all.find((request) => request.id === id)?.documents ??
  office.accounts.find(({ organization }) => organization?.id === id)?.organization?.documents ??
  [];

export const documentsController = controller(DocumentsClient, {
  getDocumentConfiguration: ({ values }) => kindsOf(values.entityLogicalName).map(kindByName),
  getEmptyDocuments: () => [],
  upload: keep,
  uploadDocumentToServer: keep,
  uploadAttachmentInNotesEntity: keep,
  update({ office, values, body }) {
    const document = file(office, values.documentId);
    if (body['expDate']) document.expDate = String(body['expDate']);
    return { documentId: document.id, fileName: document.fileName, hasVirus: false };
  },
  deleteAttachment: ({ office, values }) => void office.documents.remove(values.documentId),
  deleteAttachmentInNotesEntity: ({ office, values }) => void office.documents.remove(values.attachmentId),
  update2({ office, values }) {
    const request = office.requests.all.find(({ id }) => id === values.entityId);
    request?.documents.push(file(office, values.documentId).id);
  },

  getDocuments: ({ office, values }) => documentsOf(office, values.objectId),
  getDocumentsHeader: ({ office, values }) => documentsOf(office, values.objectId).map((id) => file(office, id)),
  getDocumentDetails: ({ office, values }) => file(office, values.documentId).id,
  scanQrCode({ office, values }) {
    const request = office.requests.all.find(({ permitNumber }) => permitNumber === values.permitNumber);
    const document = request?.documents.at(-1);
    if (!document) throw new Failure(400);
    return document;
  },

  getImage: ({ office, values }) => file(office, values.documentId),
  getImage2: ({ office, values }) => file(office, values.documentId),
  replicateDocument: ({ office, values }) => file(office, values.documentId),
  downloadAttachment: ({ office, values }) => void file(office, values.attachmentId),
  getAttachmentContentInNotesEntity: ({ office, values }) => void file(office, values.attachmentId),
  readFileAsBase64({ office, values }) {
    const id = values.url.match(/documents\/([^/]+)/)?.[1];
    return file(office, id ?? '').content.toString('base64');
  },
});
