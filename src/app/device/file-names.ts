/** The name for a file whose own name is taken: "letter (2).pdf". */
export const numbered = (name: string, count: number) => name.replace(/(?=\.[^.]*$)|$/, ` (${count})`);
