// Creates or updates the Android or iOS project of the built app: node tools/phone/project.mjs android
import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, globSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { environment } from '../../src/app/settings.ts';
import { env, getToolCommand } from '../project.mjs';
import android from './android.mjs';
import ios from './ios.mjs';
import './plugins.mjs';

const [projectFolder] = process.argv.slice(2);
const platform = { android, ios }[projectFolder];
const isNewProject = !existsSync(projectFolder);
const app = getAppInfo();
const files = await platform.createFiles(app);

if (isNewProject) {
  runCapacitor('add', projectFolder);
  if (platform.unusedFiles) globSync(join(projectFolder, platform.unusedFiles)).forEach((path) => rmSync(path));
}

/** Records what this script has written, so that the next run can tell the changes of the user from its own. */
const recordPath = join(projectFolder, 'generated.json');
/** The record of the last run: the hash of each file, and the texts that were written into other files. */
const lastRecord = existsSync(recordPath) ? JSON.parse(readFileSync(recordPath, 'utf8')) : {};
const newRecord = {};
/** The files and texts that the user has changed. They are not overwritten. */
const userChanges = [];

for (const [path, content] of Object.entries(files)) newRecord[path] = writeGeneratedFile(path, content);
for (const [path, edits] of Object.entries(platform.getEdits(app))) newRecord[path] = editFile(path, edits);
writeFileSync(recordPath, JSON.stringify(newRecord, null, 2));
runCapacitor('sync', projectFolder);
printNextSteps();

function getAppInfo() {
  const { version } = JSON.parse(readFileSync('package.json', 'utf8'));
  const [major, minor, patch] = version.split('.').map(Number);
  return {
    version,
    /** The app stores require a higher build number for each version. */
    build: 10_000 * major + 100 * minor + patch,
    hasPushMessages: existsSync(join(projectFolder, platform.firebaseFile)),
  };
}

/** Writes a generated file unless the user has changed it. Returns the hash for the record. */
function writeGeneratedFile(path, content) {
  const filePath = join(projectFolder, path);
  const newHash = getHash(content);
  const currentHash = existsSync(filePath) ? getHash(readFileSync(filePath)) : undefined;
  const isUnchanged = isNewProject || currentHash === lastRecord[path];
  if (isUnchanged) {
    mkdirSync(dirname(filePath), { recursive: true });
    writeFileSync(filePath, content);
    return newHash;
  }
  if (currentHash === newHash) return newHash;
  userChanges.push(path);
  return lastRecord[path];
}

/** Applies edits to a file of the Capacitor project. Returns the texts of the edits for the record. */
function editFile(path, edits) {
  const filePath = join(projectFolder, path);
  const lastTexts = lastRecord[path] ?? {};
  let content = readFileSync(filePath, 'utf8');
  const removedEdits = Object.keys(lastTexts).filter((name) => !(name in edits));
  for (const name of removedEdits) content = content.replaceAll(lastTexts[name], '');

  const newTexts = {};
  for (const [name, edit] of Object.entries(edits)) {
    const oldText = lastTexts[name] ?? edit.replace;
    content = applyEdit(content, name, edit, oldText);
    const isApplied = content.includes(edit.text);
    newTexts[name] = isApplied ? edit.text : lastTexts[name];
    const wasAddedByUser = !oldText && content.includes(name);
    if (!isApplied && !wasAddedByUser) userChanges.push(`${path}: ${name.trim()}`);
  }
  writeFileSync(filePath, content);
  return newTexts;
}

/** Replaces the old text of an edit. Without an old text it inserts the new one, unless the file already contains `name`. */
function applyEdit(content, name, edit, oldText) {
  if (oldText) return content.replaceAll(oldText, () => edit.text);
  if (content.includes(name)) return content;
  return content.replaceAll(edit.insertBefore, () => edit.text + edit.insertBefore);
}

function printNextSteps() {
  const missingSettings = [];
  if (new URL(environment.apiRoot).hostname === 'localhost')
    missingSettings.push('- Set the URL of the back office in src/app/settings.ts. A phone cannot reach localhost.');
  if (!app.hasPushMessages)
    missingSettings.push(
      `- For push messages, save the file from Firebase as ${join(projectFolder, platform.firebaseFile)}.`,
    );
  if (missingSettings.length) missingSettings.push('- Then run this command again.');
  const lines = [
    `\n${projectFolder}/ contains version ${app.version} of the app.`,
    ...userChanges.map((change) => `Not updated, because you have changed it: ${projectFolder}/${change}`),
    '\nNext steps:',
    ...missingSettings,
    `- Open the project in ${platform.editor} with "npx cap open ${projectFolder}", and start it on a phone.\n`,
  ];
  console.log(lines.join('\n'));
}

/** Runs a Capacitor command and prints its output only if there are warnings or errors. An error ends this process. */
function runCapacitor(...args) {
  const { status, stdout, stderr, error } = spawnSync(...getToolCommand('cap', args), { env, encoding: 'utf8' });
  const output = `${stdout}${stderr}`;
  const hasFailed = status !== 0;
  if (hasFailed || output.includes('[warn]')) console.error(error?.message ?? output);
  if (!hasFailed) return;
  if (isNewProject) rmSync(projectFolder, { recursive: true, force: true });
  process.exit(status ?? 1);
}

function getHash(content) {
  return createHash('sha256').update(content).digest('hex');
}
