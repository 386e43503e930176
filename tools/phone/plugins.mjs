// What phone plugins must do otherwise, written into them at every install: node tools/phone/plugins.mjs
import { readFileSync, renameSync, writeFileSync } from 'node:fs';

const plugin = 'node_modules/@capgo/capacitor-inappbrowser';
const java = `${plugin}/android/src/main/java/ee/forgr/capacitor_inappbrowser`;
const swift = `${plugin}/ios/Sources/InAppBrowserPlugin`;

/** Each text, what takes its place, and in how many places it stands. */
const patches = [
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
  // on Android a page names no screen of another app, and gets only one that is meant for links, as in a browser; what
  // Android refuses does not end the app
  [
    `${java}/WebViewDialog.java`,
    `intent = new Intent(Intent.ACTION_VIEW, Uri.parse(url));
                            }
`,
    `intent = new Intent(Intent.ACTION_VIEW, Uri.parse(url));
                            }
                            intent.setComponent(null);
                            intent.setSelector(null);
                            intent.addCategory(Intent.CATEGORY_BROWSABLE);
`,
  ],
  [
    `${java}/WebViewDialog.java`,
    `catch (ActivityNotFoundException e) {
                            Log.w("InAppBrowser", "No handler for external URL`,
    `catch (RuntimeException e) {
                            Log.w("InAppBrowser", "No handler for external URL`,
  ],
  // a page that nobody sees leaves the ground of the status bar where it is
  [
    `${swift}/InAppBrowserPlugin.swift`,
    'if self.bridge?.statusBarVisible == true {',
    'if !hidden, self.bridge?.statusBarVisible == true {',
  ],
  // a page that goes on by script before it has loaded has not failed
  [
    `${swift}/WKWebViewController.swift`,
    'stopReloadGesture(for: navigation)\n        emit("pageLoadError")\n',
    `stopReloadGesture(for: navigation)
        if (error as NSError).code != NSURLErrorCancelled {
            emit("pageLoadError")
        }
`,
    2,
  ],
  // on Android 11 to 14 a page lies between the system's bars, and needs no room for them
  [
    `${java}/SafeAreaInsetsSupport.java`,
    'return enabledSafeBottomMargin || layoutBehindNavigationBar;',
    'return (enabledSafeBottomMargin && isEdgeToEdge) || layoutBehindNavigationBar;',
  ],
  [
    `${java}/WebViewDialog.java`,
    'int statusBarTop = SafeAreaInsetsSupport.resolveStatusBarTop(',
    `if (!isEdgeToEdge && !layoutBehindNavigationBar) bars = Insets.NONE;
        int statusBarTop = SafeAreaInsetsSupport.resolveStatusBarTop(`,
  ],
  // what the phone allows the app, it does not allow every page: iOS asks for each one, on Android none is told where the
  // phone is, films or listens; a picture that somebody takes with the camera is chosen like any other file
  [`${swift}/WKWebViewController.swift`, 'decisionHandler(.grant)', 'decisionHandler(.prompt)', 2],
  [`${java}/WebViewDialog.java`, 'callback.invoke(origin, true, false);', 'callback.invoke(origin, false, false);'],
  [
    `${java}/WebViewDialog.java`,
    'final String[] requestedResources = request.getResources();',
    'final String[] requestedResources = {};',
  ],
];

for (const [path, oldText, newText, expectedCount = 1] of patches) {
  const source = readFileSync(path, 'utf8');
  const isPatched = source.includes(newText);
  if (isPatched) continue;
  const parts = source.split(oldText);
  const count = parts.length - 1;
  if (count !== expectedCount)
    throw new Error(
      `${path} has changed in a new version of the plugin. Update the patches in tools/phone/plugins.mjs.`,
    );
  // Writes a new file instead of the old one, because other checkouts may have hard links to the old file.
  const patchedPath = `${path}.${process.pid}`;
  writeFileSync(patchedPath, parts.join(newText));
  renameSync(patchedPath, path);
}
