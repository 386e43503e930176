import type { StoredDocument } from '../documents';
import { createStableId } from '../text';

type PublishedFile = Omit<StoredDocument, 'id' | 'lastModified'>;

/** The files that the department publishes, for example books and photos. The keys are their document IDs. */
export const publishedFiles = new Map<string, PublishedFile>();

/** Publishes a file and returns its document ID. */
export function addPublishedFile(kind: string, fileName: string, content: string | Buffer): string {
  const id = createStableId('library', kind, fileName);
  publishedFiles.set(id, { type: kind, fileName, content: Buffer.from(content) });
  return id;
}
