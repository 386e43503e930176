/** Returns the file name without its path, because a name from the server must not select a folder. */
export function toFileName(name: string): string {
  let decoded = name;
  try {
    decoded = decodeURIComponent(name);
  } catch {
    // The name contains a "%" that is not part of an encoded character, so it stays as it is.
  }
  return decoded.split(/[/\\]/).pop() || 'document';
}

/** Adds a number to a file name, for example "letter (2).pdf". */
export const addNumberToFileName = (name: string, count: number) => name.replace(/(?=\.[^.]*$)|$/, ` (${count})`);
