// What phone plugins must do otherwise, written into them at every install: node tools/phone/plugins.mjs
import { readFileSync, renameSync, writeFileSync } from 'node:fs';

const browser = 'node_modules/@capgo/capacitor-inappbrowser';
const java = `${browser}/android/src/main/java/ee/forgr/capacitor_inappbrowser`;
const swift = `${browser}/ios/Sources/InAppBrowserPlugin`;

const changes = [
  // a page that may not call other apps tells whom it wanted to call
  [
    `${java}/WebViewDialog.java`,
    'Log.d("InAppBrowser", "preventDeeplink is true");',
    `if (CustomSchemeInterceptSupport.shouldEmitInterceptEvent(url) && _options.getCallbacks() != null) {
                            _options.getCallbacks().customSchemeIntercepted(url, false);
                        }`,
  ],
  [
    `${swift}/WKWebViewController.swift`,
    'if preventDeeplink {\n            print("[InAppBrowser] preventDeeplink is true',
    'if preventDeeplink, isHttpOrHttps(url) {\n            print("[InAppBrowser] preventDeeplink is true',
  ],
  // all others may call any app, also those that iOS tells nothing about
  [
    `${swift}/WKWebViewController.swift`,
    /let canOpen = .*app\.canOpenURL\(url\)\n/,
    'let canOpen = !preventDeeplink\n',
  ],
  // a page that nobody sees leaves the ground of the status bar where it is
  [
    `${swift}/InAppBrowserPlugin.swift`,
    'if self.bridge?.statusBarVisible == true {',
    'if !hidden, self.bridge?.statusBarVisible == true {',
  ],
];

for (const [path, from, to] of changes) {
  const text = readFileSync(path, 'utf8');
  if (text.includes(to)) continue;
  if (text.split(from).length !== 2)
    throw new Error(`${path} is not as it was. See what it does now, and bring tools/phone/plugins.mjs up to date.`);
  // other checkouts may share the file
  const changed = `${path}.${process.pid}`;
  writeFileSync(
    changed,
    text.replace(from, () => to),
  );
  renameSync(changed, path);
}
