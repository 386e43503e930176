import type { StoredDocument } from '../documents';
import { identifier } from '../text';

type File = Omit<StoredDocument, 'id' | 'lastModified'>;

/** The files that belong to what the department publishes; every office has them from the start. */
export const library = new Map<string, File>();

/** Puts a file into the library and tells its identifier. */
export function published(kind: string, fileName: string, content: string | Buffer): string {
  const id = identifier('library', kind, fileName);
  library.set(id, { kind, fileName, content: Buffer.from(content) });
  return id;
}
