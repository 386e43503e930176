import { globSync, readFileSync } from 'node:fs';

type Texts = { [key: string]: string | string[] | Texts };

const read = (path: string) => JSON.parse(readFileSync(path, 'utf8'));
const tables: Record<string, Texts> = {
  ar: read('public/assets/i18n/ar.json'),
  en: read('public/assets/i18n/en.json'),
};

const keysOf = (texts: Texts, path = ''): string[] =>
  Object.entries(texts).flatMap(([name, value]) =>
    typeof value === 'string' || Array.isArray(value) ? [path + name] : keysOf(value, `${path}${name}.`),
  );

/** The keys that stand in the code: texts in quotes that begin like a key. */
function keysInUse(): Map<string, string> {
  const sections = Object.keys(tables['en']).join('|');
  const quoted = new RegExp(`(['"\`])((?:${sections})(?:\\.[\\w-]+)+)\\1`, 'g');
  const files = globSync(['src/app/**/*.{ts,html}', 'public/assets/{menu,forms}/*.json']);
  return new Map(
    files
      .filter((path) => !path.endsWith('.spec.ts'))
      .flatMap((path) => [...readFileSync(path, 'utf8').matchAll(quoted)].map((match) => [match[2], path] as const)),
  );
}

describe('the texts', () => {
  it('are the same in both languages', () => {
    expect(keysOf(tables['ar']).sort()).toEqual(keysOf(tables['en']).sort());
  });

  it.each(['ar', 'en'])('hold every key that the code uses (%s)', (language) => {
    // where several texts are alike, the code may hold the beginning of their keys
    const held = keysOf(tables[language]);
    const missing = [...keysInUse()].filter(([key]) => !held.some((one) => one.startsWith(key)));
    expect(missing).toEqual([]);
  });
});
