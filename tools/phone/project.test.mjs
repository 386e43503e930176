import { JSDOM } from 'jsdom';
import assert from 'node:assert/strict';
import { execFile } from 'node:child_process';
import { cpSync, mkdirSync, mkdtempSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { describe, test } from 'node:test';
import { promisify } from 'node:util';
import { root } from '../project.mjs';

/** A clean checkout with a built app. */
function checkout(t, platform) {
  const folder = mkdtempSync(join(tmpdir(), 'phone-'));
  t.after(() => rmSync(folder, { recursive: true }));
  for (const name of ['package.json', 'capacitor.config.json']) cpSync(join(root, name), join(folder, name));
  symlinkSync(join(root, 'node_modules'), join(folder, 'node_modules'));
  mkdirSync(join(folder, 'dist/app'), { recursive: true });
  writeFileSync(join(folder, 'dist/app/index.html'), '<head></head>');

  const read = (path) => readFileSync(join(folder, path), 'utf8');
  const write = (path, text) => writeFileSync(join(folder, path), text);
  return {
    read,
    write,
    remove: (path) => rmSync(join(folder, path)),
    replace: (path, from, to) => {
      const text = read(path);
      assert.ok(text.includes(from), `${path} holds ${from}`);
      write(path, text.replace(from, to));
    },
    /** Creates the project or brings it up to date, and gives what the command says: no warning is among it. */
    run: async () => {
      const script = join(root, 'tools/phone/project.mjs');
      const { stdout, stderr } = await promisify(execFile)(process.execPath, [script, platform], { cwd: folder });
      assert.equal(stderr, '');
      return stdout;
    },
  };
}

const parse = (xml) => new JSDOM(xml, { contentType: 'text/xml' }).window.document;

describe('the project for phones', { concurrency: true }, () => {
  test('Android', async (t) => {
    const project = checkout(t, 'android');
    const manifest = 'android/app/src/main/AndroidManifest.xml';
    await project.run();
    const created = project.read(manifest);

    await t.test('holds what the app relies on', () => {
      const document = parse(created);
      const values = (selector, name) =>
        [...document.querySelectorAll(selector)].flatMap((element) => element.getAttribute(`android:${name}`) ?? []);
      const links = 'activity > intent-filter:has(data) >';
      assert.deepEqual(values(`${links} action`, 'name'), ['android.intent.action.VIEW']);
      assert.deepEqual(values(`${links} category`, 'name'), [
        'android.intent.category.DEFAULT',
        'android.intent.category.BROWSABLE',
      ]);
      assert.deepEqual(values(`${links} data`, 'host'), ['com.velmo.apps']);
      assert.deepEqual(values(`${links} data`, 'scheme'), ['velmo', 'VELMO']);
      assert.deepEqual(values('queries > package', 'name'), ['ae.uaepass.mainapp']);
      assert.deepEqual(values('application', 'requestLegacyExternalStorage'), ['true']);
      assert.deepEqual(
        values('manifest > uses-permission', 'name').map((name) => name.replace('android.permission.', '')),
        [
          'INTERNET',
          'ACCESS_COARSE_LOCATION',
          'ACCESS_FINE_LOCATION',
          'READ_EXTERNAL_STORAGE',
          'WRITE_EXTERNAL_STORAGE',
          'READ_MEDIA_IMAGES',
          'POST_NOTIFICATIONS',
        ],
      );
      const resources = 'android/app/src/main/res/values';
      assert.match(project.read(`${resources}/styles.xml`), /@drawable\/splash_icon/);
      assert.match(project.read(`${resources}/ic_launcher_background.xml`), /#175a63/);
    });

    await t.test('is brought up to date and keeps what somebody has changed', async () => {
      const gradle = 'android/app/build.gradle';
      const icon = 'android/app/src/main/res/mipmap-mdpi/ic_launcher.png';
      project.replace(manifest, '    <uses-permission android:name="android.permission.READ_MEDIA_IMAGES" />\n', '');
      project.replace(manifest, '</queries>', '    <package android:name="com.example" />\n    </queries>');
      project.replace(gradle, 'minifyEnabled false', 'minifyEnabled true');
      project.write(icon, 'another icon');
      const changed = project.read(manifest);
      project.replace(
        'package.json',
        /"version": "[^"]+"/.exec(project.read('package.json'))[0],
        '"version": "9.10.2"',
      );

      const said = await project.run();
      assert.match(said, /changed it: .*ic_launcher.png\n.*changed it: .*mainapp\n.*changed it: .*READ_MEDIA_IMAGES\n/);
      assert.equal(project.read(manifest), changed);
      assert.equal(project.read(icon), 'another icon');
      assert.match(project.read(gradle), /versionCode 91002\n\s+versionName "9.10.2"[^]*minifyEnabled true/);
    });
  });

  test('iOS', async (t) => {
    const project = checkout(t, 'ios');
    const xcode = 'ios/App/App.xcodeproj/project.pbxproj';
    const said = await project.run();
    const created = project.read(xcode);

    await t.test('holds what the app relies on', () => {
      const entries = Object.fromEntries(
        [...parse(project.read('ios/App/App/Info.plist')).querySelectorAll('plist > dict > key')].map((key) => {
          const { tagName, textContent } = key.nextElementSibling;
          return [key.textContent, textContent.trim().split(/\s+/).join(' ') || tagName];
        }),
      );
      assert.equal(entries.CFBundleURLTypes, 'CFBundleURLName com.velmo.apps CFBundleURLSchemes velmo');
      assert.equal(entries.LSApplicationQueriesSchemes, 'uaepass');
      assert.deepEqual([entries.UIFileSharingEnabled, entries.LSSupportsOpeningDocumentsInPlace], ['true', 'true']);

      const questions = Object.keys(entries).filter((name) => name.endsWith('UsageDescription'));
      assert.deepEqual(questions, [
        'NSLocationWhenInUseUsageDescription',
        'NSLocationAlwaysAndWhenInUseUsageDescription',
        'NSCameraUsageDescription',
        'NSPhotoLibraryAddUsageDescription',
      ]);
      for (const [language, word] of Object.entries({ en: /[a-z]{3}/, ar: /[\u0621-\u064a]{3}/ })) {
        const texts = project.read(`ios/App/App/${language}.lproj/InfoPlist.strings`).trim().split('\n');
        const pairs = texts.map((text) => /^"(\w+)" = "([^"]+)";$/.exec(text).slice(1));
        assert.deepEqual(
          pairs.map(([name]) => name),
          questions,
        );
        for (const [, text] of pairs) assert.match(text, word);
      }
    });

    await t.test('has push messages as long as it has the file of Firebase', async () => {
      const file = 'ios/App/App/GoogleService-Info.plist';
      assert.match(said, /Firebase/);
      project.write(file, '<plist/>');
      assert.doesNotMatch(await project.run(), /Firebase|changed/);
      const text = project.read(xcode);
      assert.equal(text.match(/GoogleService-Info.plist in Resources \*\/,|= App\/App.entitlements;/g).length, 3);
      // Xcode opens no project that speaks of something it does not describe
      const described = [...text.matchAll(/^\t\t([0-9A-F]{24}) .*= \{/gm)].map(([, number]) => number);
      assert.deepEqual(new Set(text.match(/\b[0-9A-F]{24}\b/g)), new Set(described));

      project.remove(file);
      await project.run();
      assert.equal(project.read(xcode), created);
    });
  });
});
