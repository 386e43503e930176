import { JSDOM } from 'jsdom';
import assert from 'node:assert/strict';
import { execFile } from 'node:child_process';
import { cpSync, mkdirSync, mkdtempSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { describe, test } from 'node:test';
import { promisify } from 'node:util';
import { root } from '../project.mjs';

/** Creates a temporary checkout of the project with a built app. */
function checkout(t, platform) {
  const folder = mkdtempSync(join(tmpdir(), 'phone-'));
  t.after(() => rmSync(folder, { recursive: true }));
  for (const name of ['package.json', 'capacitor.config.json']) cpSync(join(root, name), join(folder, name));
  // Windows allows junctions without administrator rights, but no other links.
  symlinkSync(join(root, 'node_modules'), join(folder, 'node_modules'), 'junction');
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
    /**
     * Creates or updates the phone project and returns the output of the script. It fails if the script prints a
     * warning.
     */
    run: async () => {
      const script = join(root, 'tools/phone/project.mjs');
      const { stdout, stderr } = await promisify(execFile)(process.execPath, [script, platform], { cwd: folder });
      assert.equal(stderr, '');
      return stdout;
    },
  };
}

test('the patched in-app browser emits the app links of hidden pages and denies pages the permissions of the app', async (t) => {
  const folder = mkdtempSync(join(tmpdir(), 'plugins-'));
  t.after(() => rmSync(folder, { recursive: true }));
  const plugin = 'node_modules/@capgo/capacitor-inappbrowser';
  cpSync(join(root, plugin), join(folder, plugin), { recursive: true });
  const install = () => promisify(execFile)(process.execPath, [join(root, 'tools/phone/plugins.mjs')], { cwd: folder });

  await install();
  const source = join(folder, plugin, 'android/src/main/java/ee/forgr/capacitor_inappbrowser/WebViewDialog.java');
  const text = readFileSync(source, 'utf8');
  const swift = join(folder, plugin, 'ios/Sources/InAppBrowserPlugin/WKWebViewController.swift');
  assert.match(readFileSync(swift, 'utf8'), /let canOpen = !preventDeeplink\n/);
  assert.doesNotMatch(readFileSync(swift, 'utf8'), /decisionHandler\(\.grant\)/);
  assert.doesNotMatch(text, /invoke\(origin, true|requestedResources = request/);
  assert.match(text, /getPreventDeeplink\(\)\) \{\s+if .*\s+.*customSchemeIntercepted\(url, false\)/);
  assert.match(text, /setComponent\(null\);\s+.*setSelector\(null\);\s+.*CATEGORY_BROWSABLE\);\s+intent\.setFlags/);
  assert.match(text, /startActivity\(intent\);\s+if \(shouldEmit[^]{1,500}?catch \(RuntimeException e\)/);
  // A new version of the plugin could rename this method.
  writeFileSync(source, text.replaceAll('customSchemeIntercepted', 'schemeIntercepted'));
  await assert.rejects(install(), /WebViewDialog.java has changed/);
});

const parse = (xml) => new JSDOM(xml, { contentType: 'text/xml' }).window.document;

describe('phone project', { concurrency: true }, () => {
  test('Android', async (t) => {
    const project = checkout(t, 'android');
    const manifest = 'android/app/src/main/AndroidManifest.xml';
    await project.run();
    const created = project.read(manifest);

    await t.test('contains the settings that the app needs', () => {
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
          'POST_NOTIFICATIONS',
        ],
      );
      // The in-app browser can use the camera. Without these entries, the app store would offer the app only for phones
      // with a camera.
      assert.deepEqual(values('manifest > uses-feature[*|required=false]', 'name'), [
        'android.hardware.camera',
        'android.hardware.camera.autofocus',
        'android.hardware.location',
      ]);
      const resources = 'android/app/src/main/res';
      const styles = parse(project.read(`${resources}/values/styles.xml`));
      const item = (style, name) => styles.querySelector(`[name="${style}"] > [name="${name}"]`)?.textContent;
      assert.equal(item('AppTheme.NoActionBarLaunch', 'windowSplashScreenAnimatedIcon'), '@drawable/splash_icon');
      assert.equal(item('AppTheme.NoActionBar', 'android:windowBackground'), '#2f3231');
      assert.match(project.read(`${resources}/values/ic_launcher_background.xml`), /#175a63/);

      assert.deepEqual(values('application', 'allowBackup'), ['false']);
      assert.match(values('activity', 'configChanges')[0], /fontScale.*\|layoutDirection\|.*uiMode/);
      assert.deepEqual(values('application', 'dataExtractionRules'), ['@xml/data_extraction_rules']);
      const rules = parse(project.read(`${resources}/xml/data_extraction_rules.xml`));
      assert.equal(rules.querySelectorAll('device-transfer > exclude[path="."]').length, 5);
    });

    await t.test('requires a web view that can run the app, and its error page names the web view to update', () => {
      const { server, android } = JSON.parse(project.read('android/app/src/main/assets/capacitor.config.json'));
      assert.equal(android.minWebViewVersion, 120);
      assert.match(readFileSync(join(root, 'public', server.errorPath), 'utf8'), /com.google.android.webview/);
      // Android 7 supports only older web views.
      assert.match(project.read('android/variables.gradle'), /minSdkVersion = 26/);
    });

    await t.test('updates the project and keeps the changes of the user', async () => {
      const gradle = 'android/app/build.gradle';
      const icon = 'android/app/src/main/res/mipmap-mdpi/ic_launcher.png';
      project.replace(manifest, '    <uses-permission android:name="android.permission.POST_NOTIFICATIONS" />\n', '');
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
      assert.match(
        said,
        /changed it: .*ic_launcher.png\n.*changed it: .*mainapp\n.*changed it: .*POST_NOTIFICATIONS\n/,
      );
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

    await t.test('contains the settings that the app needs', () => {
      const entries = Object.fromEntries(
        [...parse(project.read('ios/App/App/Info.plist')).querySelectorAll('plist > dict > key')].map((key) => {
          const { tagName, textContent } = key.nextElementSibling;
          return [key.textContent, textContent.trim().split(/\s+/).join(' ') || tagName];
        }),
      );
      assert.equal(entries.CFBundleURLTypes, 'CFBundleURLName com.velmo.apps CFBundleURLSchemes velmo');
      assert.equal(entries.LSApplicationQueriesSchemes, 'uaepass');
      assert.deepEqual([entries.UIFileSharingEnabled, entries.LSSupportsOpeningDocumentsInPlace], ['true', 'true']);

      assert.deepEqual(
        new Set(created.match(/IPHONEOS_DEPLOYMENT_TARGET = .*;/g)),
        new Set(['IPHONEOS_DEPLOYMENT_TARGET = 16.4;']),
      );
      assert.match(project.read('ios/App/CapApp-SPM/Package.swift'), /\.iOS\(\.v16\)/);

      const questions = Object.keys(entries).filter((name) => name.endsWith('UsageDescription'));
      assert.deepEqual(questions, [
        'NSLocationWhenInUseUsageDescription',
        'NSLocationAlwaysAndWhenInUseUsageDescription',
        'NSCameraUsageDescription',
        'NSMicrophoneUsageDescription',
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

    await t.test('supports push messages only while the Firebase config file exists', async () => {
      const file = 'ios/App/App/GoogleService-Info.plist';
      assert.match(said, /Firebase/);
      project.write(file, '<plist/>');
      assert.doesNotMatch(await project.run(), /Firebase|changed/);
      const text = project.read(xcode);
      assert.equal(text.match(/GoogleService-Info.plist in Resources \*\/,|= App\/App.entitlements;/g).length, 3);
      // Xcode cannot open a project that refers to a missing object.
      const described = [...text.matchAll(/^\t\t([0-9A-F]{24}) .*= \{/gm)].map(([, number]) => number);
      assert.deepEqual(new Set(text.match(/\b[0-9A-F]{24}\b/g)), new Set(described));

      project.remove(file);
      await project.run();
      assert.equal(project.read(xcode), created);
    });
  });
});
