/*
 * Describes how the Android project differs from the one that Capacitor generates. `createFiles`
 * returns new files by path: the drawn icons and an XML file with backup rules. `getEdits` returns
 * changes to existing files, grouped by path, where each change inserts a text before an anchor or
 * replaces the anchor. Permissions, features and the filter for the return URL are prepared when
 * the module loads, because they depend only on the settings. The version and the build number are
 * passed in.
 */
import { readFileSync } from 'node:fs';
import { backgroundColor, drawIcon } from './icon.mjs';
import { androidFeatures, androidPermissions, identityApp, minVersions, returnUrl } from './settings.mjs';

const resources = 'app/src/main/res';
/**
 * The path is relative to the working directory, so the script must run in the root folder of the
 * project. The color is reused for the window background below.
 */
const { StatusBar } = JSON.parse(readFileSync('capacitor.config.json', 'utf8')).plugins;
/**
 * Pixels per density-independent pixel. An icon with the size 48 has 48 pixels for `mdpi` and 192
 * for `xxxhdpi`.
 */
const densities = { mdpi: 1, hdpi: 1.5, xhdpi: 2, xxhdpi: 3, xxxhdpi: 4 };

/** The images of the app icon. `size` is in density-independent pixels. */
const iconOptions = {
  'mipmap/ic_launcher': { size: 48, scale: 1, corners: 0.2 },
  'mipmap/ic_launcher_round': { size: 48, scale: 1, corners: 0.5 },
  'mipmap/ic_launcher_foreground': { size: 108, scale: 2 / 3 },
  'drawable/splash_icon': { size: 288, scale: 2 / 3 },
  'drawable/ic_notification': { size: 24, scale: 1.6 },
};

/** Excludes all data from the transfer to a new phone, because the data includes the access token. */
const dataExtractionRules = `<?xml version="1.0" encoding="utf-8"?>
<data-extraction-rules>
    <device-transfer>
${['root', 'file', 'database', 'sharedpref', 'external'].map((domain) => `        <exclude domain="${domain}" path="." />\n`).join('')}    </device-transfer>
</data-extraction-rules>
`;

/**
 * Draws each image once per density, which gives 25 pictures for the five icons, and adds the XML
 * file. The keys of the result are paths and the values are contents.
 */
async function createFiles() {
  const files = { [`${resources}/xml/data_extraction_rules.xml`]: dataExtractionRules };
  for (const [name, { size, scale, corners }] of Object.entries(iconOptions)) {
    for (const [density, factor] of Object.entries(densities)) {
      // Puts the density into the folder name: `mipmap/ic_launcher` with `hdpi` becomes
      // `mipmap-hdpi/ic_launcher.png`, drawn with 48 * 1.5 = 72 pixels.
      const path = `${resources}/${name.replace('/', `-${density}/`)}.png`;
      // `corners` is undefined for the images that do not set it, such as the notification icon.
      files[path] = await drawIcon(size * factor, scale, corners);
    }
  }
  return files;
}

/**
 * Lets links to the return URL open the app. Android combines the host with each scheme of the
 * same filter. The text starts without indentation and ends with one, because it is inserted
 * directly before an existing filter: the new filter takes over the indentation of the old one.
 */
const returnUrlFilter = `<intent-filter>
                <action android:name="android.intent.action.VIEW" />
                <category android:name="android.intent.category.DEFAULT" />
                <category android:name="android.intent.category.BROWSABLE" />
                <data android:host="${returnUrl.host}" />${returnUrl.schemes
                  .map((scheme) => `\n                <data android:scheme="${scheme}" />`)
                  .join('')}
            </intent-filter>

            `;

/**
 * Creates pairs of key and edit for `Object.fromEntries`. `upTo` is the last API level that needs
 * the permission. Without it, the attribute is left out and the permission applies to all levels.
 */
const permissions = Object.entries(androidPermissions).map(([name, { upTo }]) => {
  const limit = upTo ? ` android:maxSdkVersion="${upTo}"` : '';
  return [
    `android.permission.${name}`,
    {
      insertBefore: '</manifest>',
      text: `    <uses-permission android:name="android.permission.${name}"${limit} />\n`,
    },
  ];
});

/**
 * Android stores derive required hardware from some permissions, so `required="false"` keeps the
 * app available for devices without it. The quotation mark at the end of the key prevents a match
 * with a longer name that begins the same way.
 */
const features = androidFeatures.map((name) => [
  `android.hardware.${name}"`,
  {
    insertBefore: '</manifest>',
    text: `    <uses-feature android:name="android.hardware.${name}" android:required="false" />\n`,
  },
]);

/**
 * The anchors must equal the generated files character for character, including spaces and line
 * breaks, so check them after an update of Capacitor. An inserted text brings the separator before
 * its anchor, while a replacement has to repeat what should remain. With version `2.3.0` and build
 * 57, Gradle gets `versionCode 57` and `versionName "2.3.0"`. The line break in the anchor
 * `versionCode 1` keeps it from matching the start of a number like 10.
 */
const getEdits = ({ version, build }) => ({
  'app/src/main/AndroidManifest.xml': {
    [`android:host="${returnUrl.host}"`]: {
      insertBefore: '<intent-filter>\n                <action android:name="android.intent.action.MAIN" />',
      text: returnUrlFilter,
    },
    // Without this, Android 10 does not let the app write to the downloads folder.
    requestLegacyExternalStorage: {
      insertBefore: 'android:supportsRtl=',
      text: 'android:requestLegacyExternalStorage="true"\n        ',
    },
    'xmlns:tools': { insertBefore: 'xmlns:android=', text: 'xmlns:tools="http://schemas.android.com/tools" ' },
    // This value must replace that of the manifests of libraries.
    dataExtractionRules: {
      replace: 'android:allowBackup="true"',
      text: `android:allowBackup="false"
        tools:replace="android:allowBackup"
        android:dataExtractionRules="@xml/data_extraction_rules"`,
    },
    // Without these values, Android restarts the app when the user changes the font size or the language, and unsaved
    // forms are lost.
    fontScale: { insertBefore: 'orientation|keyboardHidden', text: 'fontScale|fontWeightAdjustment|layoutDirection|' },
    default_notification_icon: {
      insertBefore: '    </application>',
      text: `
        <meta-data
            android:name="com.google.firebase.messaging.default_notification_icon"
            android:resource="@drawable/ic_notification" />
`,
    },
    [identityApp.android]: {
      insertBefore: '</manifest>',
      text: `    <queries>\n        <package android:name="${identityApp.android}" />\n    </queries>\n`,
    },
    ...Object.fromEntries([...permissions, ...features]),
  },
  [`${resources}/values/ic_launcher_background.xml`]: {
    ic_launcher_background: { replace: '#FFFFFF', text: backgroundColor },
  },
  [`${resources}/values/styles.xml`]: {
    // The window background is visible behind the status bar and the navigation bar.
    windowBackground: {
      insertBefore: '<item name="android:background">@null</item>',
      text: `<item name="android:windowBackground">${StatusBar.backgroundColor}</item>\n        `,
    },
    windowSplashScreenAnimatedIcon: {
      replace: '<item name="android:background">@drawable/splash</item>',
      text: `<item name="windowSplashScreenBackground">@color/ic_launcher_background</item>
        <item name="windowSplashScreenAnimatedIcon">@drawable/splash_icon</item>
        <item name="postSplashScreenTheme">@style/AppTheme.NoActionBar</item>`,
    },
  },
  'variables.gradle': {
    minSdkVersion: { replace: 'minSdkVersion = 24', text: `minSdkVersion = ${minVersions.android}` },
  },
  'app/build.gradle': {
    versionCode: { replace: 'versionCode 1\n', text: `versionCode ${build}\n` },
    versionName: { replace: 'versionName "1.0"', text: `versionName "${version}"` },
  },
});

/**
 * The paths here and in the results of both functions are relative to the Android project folder.
 * `createFiles` is asynchronous, so callers must await it, while `getEdits` returns its result
 * directly.
 */
export default {
  createFiles,
  getEdits,
  /** The splash screen images of Capacitor. This project uses `splash_icon` instead. */
  unusedFiles: `${resources}/drawable*/splash.png`,
  firebaseFile: 'app/google-services.json',
  editor: 'Android Studio',
};
