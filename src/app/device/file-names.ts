/** Returns the file name without its path, because a name from the server must not select a folder. */
export function toFileName(pathOrName: string): string {
  let decodedName = pathOrName;
  try {
    decodedName = decodeURIComponent(pathOrName);
  } catch {
    // The name is not URL-encoded but contains a "%", as in "100%.pdf".
  }
  const lastPart = decodedName.split(/[/\\]/).pop();
  return lastPart || 'document';
}

/** Adds a number to a file name, for example "letter (2).pdf". */
export const addNumberToFileName = (name: string, count: number) => name.replace(/(?=\.[^.]*$)|$/, ` (${count})`);
