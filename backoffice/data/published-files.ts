import type { StoredDocument } from '../documents';
import { createStableId } from '../text';

type PublishedFile = Omit<StoredDocument, 'id' | 'lastModified'>;

/** The files that belong to what the department publishes; every office has them from the start. */
export const publishedFiles = new Map<string, PublishedFile>();

/** Puts a file into the library and tells its identifier. */
export function addPublishedFile(kind: string, fileName: string, content: string | Buffer): string {
  const id = createStableId('library', kind, fileName);
  publishedFiles.set(id, { type: kind, fileName, content: Buffer.from(content) });
  return id;
}
