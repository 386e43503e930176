/** A name from outside names a file, never a path. */
export function toFileName(name: string): string {
  let decoded = name;
  try {
    decoded = decodeURIComponent(name);
  } catch {
    // a name with a lone "%" is taken as it stands
  }
  return decoded.split(/[/\\]/).pop() || 'document';
}

/** The name for a file whose own name is taken: "letter (2).pdf". */
export const withNumber = (name: string, count: number) => name.replace(/(?=\.[^.]*$)|$/, ` (${count})`);
