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

const sections = Object.keys(tables['en']).join('|');
const sources = globSync(['src/app/**/*.{ts,html}', 'public/assets/{menu,forms}/*.json'])
  .filter((path) => !path.endsWith('.spec.ts'))
  .map((path) => [path, readFileSync(path, 'utf8')] as const);

/** The keys that stand in the code: texts in quotes that begin like a key. */
function keysInUse(): Map<string, string> {
  const quoted = new RegExp(`(['"\`])((?:${sections})(?:\\.[\\w-]+)+)\\1`, 'g');
  return new Map(
    sources.flatMap(([path, code]) => [...code.matchAll(quoted)].map((match) => [match[2], path] as const)),
  );
}

/**
 * The keys that the code puts together, such as `forms.buttons.${way}.label`, with every word that the same component
 * has for a part: way: 'next', ways = ['previous', 'next'], way = isLast ? 'done' : 'next'. Words from elsewhere are "*".
 */
function composedKeys(): Map<string, string> {
  const added = String.raw`' \+ (\([^+\n]*\)|[\w.]+(?:\(\))?)`;
  const composed = new Map<string, string>();
  for (const [path, code] of sources) {
    const component = path.endsWith('.html') ? readFileSync(path.replace(/html$/, 'ts'), 'utf8') : code;
    const wordsFor = (part: string) => {
      const [, member, name] = /(\.?)(\w+)(?:\(\))?$/.exec(part) ?? [];
      const given = member ? `${name}: '[^']*'` : `${name}s?(?: of| =) (?:'[^']*'|\\[[^\\]]*|[^;'\x60\\n]*\\? '[^;]*)`;
      const told = part.includes("'") ? [part] : (component.match(new RegExp(`\\b${given}`, 'g')) ?? []);
      const words = told.flatMap((text) => [...text.matchAll(/'([^']*)'/g)].map(([, word]) => word));
      return words.length ? words : ['*'];
    };
    const templates = code
      .replace(new RegExp(String.raw`${added} \+\s+'`, 'g'), '${$1}')
      .replace(new RegExp(added, 'g'), "${$1}'");
    for (const [, , template] of templates.matchAll(/(['`])((?:[\w.()/-]|\$\{[^}]*\})+)\1/g)) {
      const pieces = template.split(/\$\{([^}]*)\}/);
      const fillings = pieces.map((piece, index) => (index % 2 ? wordsFor(piece) : [piece]));
      const keys = fillings.reduce((begun, words) => begun.flatMap((key) => words.map((word) => key + word)));
      if (fillings.length > 1) keys.forEach((key) => composed.set(key, path));
    }
  }
  return composed;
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

  it.each(['ar', 'en'])('hold every key that the code puts together (%s)', (language) => {
    const held = keysOf(tables[language]).join('\n');
    const patternOf = (key: string) => key.replace(/[.()/]/g, '\\$&').replaceAll('*', '[^.\n]+');
    const keys = [...composedKeys()].filter(([key]) => new RegExp(`^(${sections})\\.`).test(key));
    expect(keys.length).toBeGreaterThan(100);
    expect(keys.filter(([key]) => !new RegExp(`^${patternOf(key)}$`, 'm').test(held))).toEqual([]);
  });
});
