/*
 * Compares the Arabic and English translation files with each other and with the code. Both are
 * loaded once and flattened to dotted keys. The second test searches the source files as plain
 * text for quoted keys and looks each one up in both languages.
 */
import { globSync, readFileSync } from 'node:fs';

type Texts = { [key: string]: string | string[] | Texts };

const readJson = (path: string) => JSON.parse(readFileSync(path, 'utf8'));
const translations: Record<string, Texts> = {
  ar: readJson('public/assets/i18n/ar.json'),
  en: readJson('public/assets/i18n/en.json'),
};

/**
 * Arrays count as one text: `{ a: { b: 'x', c: ['y'] } }` gives `a.b` and `a.c`.
 */
const getKeys = (texts: Texts, path = ''): string[] =>
  Object.entries(texts).flatMap(([name, value]) =>
    typeof value === 'string' || Array.isArray(value) ? [path + name] : getKeys(value, `${path}${name}.`),
  );

/**
 * Returns the translation keys in the code, each with the file that uses it. If a key contains a variable, returns only
 * the part before the variable.
 */
function findUsedKeys(): Map<string, string> {
  // A key must begin with a top-level name of the English file. The match stops before `$`, so
  // `header.home.${x}` yields `header.home.`.
  const quotedKey = new RegExp(`['"\`]((?:${Object.keys(translations['en']).join('|')})\\.[^'"\`$(]+)(?=['"\`$])`, 'g');
  const keys = new Map<string, string>();
  for (const path of globSync(['src/app/**/*.{ts,html}', 'public/assets/{menu,forms}/*.json'])) {
    if (path.endsWith('.spec.ts')) continue;
    const code = readFileSync(path, 'utf8');
    const constants = new Map([...code.matchAll(/const (\w+) = '([^']+)'/g)].map(([, name, text]) => [name, text]));
    // Inlines simple string constants of the same file first, so that keys built from them are
    // found in full.
    const codeWithConstants = code.replace(/\$\{(\w+)\}/g, (part, name) => constants.get(name) ?? part);
    for (const [, key] of codeWithConstants.matchAll(quotedKey)) keys.set(key, path);
  }
  return keys;
}

describe('Each translation file', () => {
  it('defines the same keys as the other one', () => {
    expect(getKeys(translations['ar']).sort()).toEqual(getKeys(translations['en']).sort());
  });

  it.each(['ar', 'en'])('defines every key that the code uses (%s)', (language) => {
    const definedKeys = getKeys(translations[language]);
    // Compares by prefix because keys with variables are cut: `header.home.label` satisfies
    // `header.home.`.
    const missing = [...findUsedKeys()].filter(
      ([key]) => !definedKeys.some((definedKey) => definedKey.startsWith(key)),
    );
    expect(missing).toEqual([]);
  });
});
