/*
 * Checks that the documentation matches the project: the links, paths, names and npm scripts in it
 * must exist. Each document becomes a group of tests that share its text, its prose without code
 * blocks and the inline code in that prose. The tests select snippets by their form and expect an
 * empty list of missing ones, so a failure prints what is wrong.
 */
import { existsSync, globSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { scripts } from '../../package.json';

const documents = ['README.md', 'backoffice/README.md', ...globSync('docs/*.md')];

/** Files and names in the examples of docs/new-page.md. They do not exist in the project. */
const examples = /visit|latest-sermon|LatestSermon/i;

/**
 * Joins the files into one text for the search by name. A name therefore also counts as existing
 * if it occurs only in a comment or a string.
 */
const sources = globSync('{src,backoffice,e2e,tools,public}/**/*.{ts,mjs,js,json,html,css}')
  .concat('package.json', 'capacitor.config.json')
  .map((path) => readFileSync(path, 'utf8'))
  .join('\n');

/**
 * Returns the first group of each match. The pattern needs the flag `g`, without which `matchAll`
 * throws an error.
 */
const getMatches = (text: string, pattern: RegExp) => [...text.matchAll(pattern)].map(([, match]) => match);

describe.each(documents)('Documentation file %s', (path) => {
  const text = readFileSync(path, 'utf8');
  const prose = text.replace(/^ *```[^]*?^ *```/gm, '');
  const inlineCode = getMatches(prose, /`([^`\n]+)`/g).filter((code) => !examples.test(code));

  it('contains only links to files and headings that exist', () => {
    const links = getMatches(prose, /\]\(([^)]+)\)/g).filter((link) => !link.startsWith('http'));
    const brokenLinks = links.filter((link) => {
      const [file, heading] = link.split('#');
      // A link such as `#setup` has no file part and points into the same document. Other links
      // are relative to the folder of the document.
      const target = file ? join(dirname(path), file) : path;
      if (!existsSync(target)) return true;
      const headings = getMatches(readFileSync(target, 'utf8'), /^#+ (.+)$/gm);
      // Converts titles to the form used in links: `New page` becomes `new-page`.
      return !!heading && !headings.some((title) => title.toLowerCase().replaceAll(' ', '-') === heading);
    });
    expect(brokenLinks).toEqual([]);
  });

  it('mentions only file paths that exist', () => {
    // Accepts paths with a slash, such as `src/app`, and single file names with one of four
    // extensions, such as `main.ts`.
    const paths = inlineCode.filter((code) => /^[\w.-]+(\/[\w.-]*)+$|^[\w-]+\.(ts|mjs|json|html)$/.test(code));
    const folders = ['.', dirname(path), 'public', 'src', 'src/app'];
    const createdByBuild = /^(dist|android|ios)\//;
    const missingPaths = paths.filter(
      (name) => !createdByBuild.test(name) && !folders.some((folder) => existsSync(join(folder, name))),
    );
    expect(missingPaths).toEqual([]);
  });

  it('mentions only classes, functions and properties that exist in the code', () => {
    // Splits `storage.get()` into `storage` and `get`, which are looked up separately.
    const names = inlineCode
      .filter((code) => /^[\w$]+(\.[\w$]+)*(\(\))?$/.test(code))
      .flatMap((code) => code.replace('()', '').split('.'));
    expect(names.filter((name) => !new RegExp(`\\b${name}\\b`).test(sources))).toEqual([]);
  });

  it('mentions only npm scripts that exist in package.json', () => {
    // Searches the whole text, because commands often stand in code blocks.
    const names = getMatches(text, /npm run ([\w-]+)/g);
    expect(names.filter((name) => !(name in scripts))).toEqual([]);
  });
});
