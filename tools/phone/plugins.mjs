// Patches the in-app browser plugin after every installation: node tools/phone/plugins.mjs
import { readFileSync, renameSync, writeFileSync } from 'node:fs';

const plugin = 'node_modules/@capgo/capacitor-inappbrowser';
const java = `${plugin}/android/src/main/java/ee/forgr/capacitor_inappbrowser`;
const swift = `${plugin}/ios/Sources/InAppBrowserPlugin`;

/** The path of the source file, the old text, the new text and the expected number of matches (default: 1). */
const patches = [
  // A page that must not open other apps emits the URL of the other app.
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
  // All other pages may open any app. Otherwise iOS allows only the apps that Info.plist lists.
  [
    `${swift}/WKWebViewController.swift`,
    /let canOpen = .*app\.canOpenURL\(url\)\n/,
    'let canOpen = !preventDeeplink\n',
  ],
  // Like a web browser, Android opens only those screens of other apps that accept links. An error does not end the
  // app.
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
  // A hidden page does not change the background of the status bar.
  [
    `${swift}/InAppBrowserPlugin.swift`,
    'if self.bridge?.statusBarVisible == true {',
    'if !hidden, self.bridge?.statusBarVisible == true {',
  ],
  // A script may redirect before the page has loaded. This is no loading error.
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
  // On Android 11 to 14 the page is already between the system bars, so it needs no extra margin.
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
  // The permissions of the app do not apply to external pages. iOS asks the user for each page, and Android denies
  // location, camera and microphone. The user can still take a photo for a file input.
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
