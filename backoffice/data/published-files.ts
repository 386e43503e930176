import type { StoredDocument } from '../documents';
import { createStableId } from '../text';

type PublishedFile = Omit<StoredDocument, 'id' | 'lastModified'>;

/** The files of publications and directory entries, by document ID. Every back office contains them from the start. */
export const publishedFiles = new Map<string, PublishedFile>();

/** Adds a file to the published files and returns its document ID. */
export function addPublishedFile(kind: string, fileName: string, content: string | Buffer): string {
  const id = createStableId('library', kind, fileName);
  publishedFiles.set(id, { type: kind, fileName, content: Buffer.from(content) });
  return id;
}
