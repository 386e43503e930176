// Creates the Android or iOS project of the built app, or brings it up to date: node tools/phone/project.mjs android
import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, globSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { environment } from '../../src/app/settings.ts';
import { env, tool } from '../project.mjs';
import android from './android.mjs';
import ios from './ios.mjs';
import './plugins.mjs';

const [folder] = process.argv.slice(2);
const platform = { android, ios }[folder];
const created = !existsSync(folder);

const { version } = JSON.parse(readFileSync('package.json', 'utf8'));
const [major, minor, patch] = version.split('.').map(Number);
const app = {
  version,
  /** Grows with the version, as the stores want it. */
  build: 10_000 * major + 100 * minor + patch,
  push: existsSync(join(folder, platform.firebase)),
};
const files = await platform.files(app);

if (created) capacitor('add', folder);
if (created && platform.unused) globSync(join(folder, platform.unused)).forEach((path) => rmSync(path));

/** What was written the last time; what stands there now in its place is somebody's own, and stays. */
const memory = join(folder, 'generated.json');
const last = existsSync(memory) ? JSON.parse(readFileSync(memory, 'utf8')) : {};
const next = {};
const kept = [];

for (const [path, content] of Object.entries(files)) {
  const place = join(folder, path);
  const [wanted, standing] = [hash(content), existsSync(place) ? hash(readFileSync(place)) : undefined];
  if (created || standing === last[path]) {
    mkdirSync(dirname(place), { recursive: true });
    writeFileSync(place, content);
  } else if (standing !== wanted) {
    kept.push(path);
  }
  next[path] = kept.includes(path) ? last[path] : wanted;
}

for (const [path, pieces] of Object.entries(platform.pieces(app))) {
  const before = last[path] ?? {};
  let text = readFileSync(join(folder, path), 'utf8');
  for (const name of Object.keys(before)) if (!(name in pieces)) text = text.replaceAll(before[name], '');
  next[path] = {};
  for (const [name, piece] of Object.entries(pieces)) {
    const old = before[name] ?? piece.instead;
    if (old) text = text.replaceAll(old, () => piece.text);
    else if (!text.includes(name)) text = text.replaceAll(piece.before, () => piece.text + piece.before);
    const written = text.includes(piece.text);
    next[path][name] = written ? piece.text : before[name];
    // what somebody had put in before it was written here is there, in his words
    if (!written && (old || !text.includes(name))) kept.push(`${path}: ${name.trim()}`);
  }
  writeFileSync(join(folder, path), text);
}
writeFileSync(memory, JSON.stringify(next, null, 2));
capacitor('sync', folder);

const missing = [
  new URL(environment.apiRoot).hostname === 'localhost' &&
    '- Name the back office in src/app/settings.ts: the one of this machine is out of reach for a phone.',
  !app.push && `- For push messages, put the file that Firebase gives you at ${join(folder, platform.firebase)}.`,
].filter(Boolean);
console.log(
  [
    `\n${folder}/ holds version ${version} of the app.`,
    ...kept.map((what) => `Left as somebody changed it: ${folder}/${what}`),
    '\nWhat is left to do:',
    ...missing,
    ...(missing.length ? ['- Then run this command again.'] : []),
    `- Open the project in ${platform.tool} with "npx cap open ${folder}", and start it on a phone.\n`,
  ].join('\n'),
);

/** Capacitor's own tool speaks up only when something is wrong. */
function capacitor(...args) {
  const { status, stdout, stderr, error } = spawnSync(...tool('cap', args), { env, encoding: 'utf8' });
  const said = `${stdout}${stderr}`;
  if (status !== 0 || said.includes('[warn]')) console.error(error?.message ?? said);
  if (status === 0) return;
  if (created) rmSync(folder, { recursive: true, force: true });
  process.exit(status ?? 1);
}

function hash(content) {
  return createHash('sha256').update(content).digest('hex');
}
