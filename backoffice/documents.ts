import { randomUUID } from 'node:crypto';
import { extname } from 'node:path';
import { getDocumentTypeRecord } from './data/document-types';

const mediaTypes: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.doc': 'application/msword',
  '.docx': 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpeg': 'image/jpeg',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.map': 'application/json; charset=utf-8',
  '.pdf': 'application/pdf',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.txt': 'text/plain; charset=utf-8',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
  '.xls': 'application/vnd.ms-excel',
  '.xlsx': 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
};

export const getMediaType = (fileName: string) =>
  mediaTypes[extname(fileName).toLowerCase()] ?? 'application/octet-stream';

export interface StoredDocument {
  id: string;
  fileName: string;
  content: Buffer;
  /** The internal name of the document type, for example "passportcopy". */
  type: string;
  expDate?: string;
  lastModified: Date;
}

/** Stores the files that users upload, and the permits and certificates that the department issues. */
export class DocumentStore {
  private readonly stored = new Map<string, StoredDocument>();

  addDocument(file: Omit<StoredDocument, 'id' | 'lastModified'>, id: string = randomUUID()): StoredDocument {
    const document = { ...file, id, lastModified: new Date() };
    this.stored.set(id, document);
    return document;
  }

  findDocument(documentId: unknown) {
    return this.stored.get(String(documentId));
  }

  removeDocument(documentId: string) {
    return this.stored.delete(documentId);
  }

  /** Returns a document in the format of the API. `apiRoot` is the first part of its download URL. */
  toDocumentRecord(documentId: unknown, apiRoot: string) {
    const document = this.findDocument(documentId);
    if (!document) return undefined;
    return {
      id: document.id,
      fileName: document.fileName,
      lastModified: document.lastModified,
      downloadUrl: `${apiRoot}/documents/${document.id}/media/document`,
      expDate: document.expDate,
      documentType: getDocumentTypeRecord(document.type),
    };
  }
}

/** Creates a PDF with one page. Each argument becomes a paragraph. Non-ASCII characters become spaces. */
export function createPdf(...lines: string[]): Buffer {
  // Parentheses and backslashes have a special meaning in a PDF.
  const toSupportedText = (line: string) => line.replace(/[^ -~]|[()\\]/g, ' ');
  const paragraphs = lines.map((line) => `(${toSupportedText(line)}) Tj T*`).join(' ');
  const pageContent = `BT /F1 20 Tf 72 720 Td 32 TL ${paragraphs} ET`;
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
    '<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents 4 0 R /Resources << /Font << /F1 5 0 R >> >> >>',
    `<< /Length ${pageContent.length} >>\nstream\n${pageContent}\nendstream`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >>',
  ];
  return Buffer.from(createPdfFile(objects), 'latin1');
}

/** Creates the text of a PDF file from its objects. The file ends with the byte offset of each object. */
function createPdfFile(objects: string[]): string {
  let pdf = '%PDF-1.4\n';
  let offsetTable = '';
  objects.forEach((object, index) => {
    const offset = String(pdf.length).padStart(10, '0');
    offsetTable += `${offset} 00000 n \n`;
    pdf += `${index + 1} 0 obj\n${object}\nendobj\n`;
  });
  const tableOffset = pdf.length;
  const size = objects.length + 1;
  pdf += `xref\n0 ${size}\n0000000000 65535 f \n${offsetTable}`;
  pdf += `trailer\n<< /Size ${size} /Root 1 0 R >>\nstartxref\n${tableOffset}\n%%EOF\n`;
  return pdf;
}
