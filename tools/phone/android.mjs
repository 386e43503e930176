import { readFileSync } from 'node:fs';
import { draw, ground } from './icon.mjs';
import { address, androidFeatures, androidPermissions, identityApp, oldest } from './settings.mjs';

const resources = 'app/src/main/res';
const { StatusBar } = JSON.parse(readFileSync('capacitor.config.json', 'utf8')).plugins;
const densities = { mdpi: 1, hdpi: 1.5, xhdpi: 2, xxhdpi: 3, xxxhdpi: 4 };

/** Each picture's size in the system's own points, the scale of the mark and the corners of its ground. */
const pictures = {
  'mipmap/ic_launcher': [48, 1, 0.2],
  'mipmap/ic_launcher_round': [48, 1, 0.5],
  'mipmap/ic_launcher_foreground': [108, 2 / 3],
  'drawable/splash_icon': [288, 2 / 3],
  'drawable/ic_notification': [24, 1.6],
};

/** Nothing moves on to another phone: the sign-in is among it. */
const transfer = `<?xml version="1.0" encoding="utf-8"?>
<data-extraction-rules>
    <device-transfer>
${['root', 'file', 'database', 'sharedpref', 'external'].map((domain) => `        <exclude domain="${domain}" path="." />\n`).join('')}    </device-transfer>
</data-extraction-rules>
`;

async function files() {
  const drawn = Object.entries(pictures).flatMap(([name, [size, ...look]]) =>
    Object.entries(densities).map(async ([density, factor]) => [
      `${resources}/${name.replace('/', `-${density}/`)}.png`,
      await draw(size * factor, ...look),
    ]),
  );
  return { ...Object.fromEntries(await Promise.all(drawn)), [`${resources}/xml/data_extraction_rules.xml`]: transfer };
}

const returnAddress = `<intent-filter>
                <action android:name="android.intent.action.VIEW" />
                <category android:name="android.intent.category.DEFAULT" />
                <category android:name="android.intent.category.BROWSABLE" />
                <data android:host="${address.host}" />${address.schemes
                  .map((scheme) => `\n                <data android:scheme="${scheme}" />`)
                  .join('')}
            </intent-filter>

            `;

const permissions = Object.entries(androidPermissions).map(([name, { upTo }]) => {
  const limit = upTo ? ` android:maxSdkVersion="${upTo}"` : '';
  return [
    `android.permission.${name}`,
    { before: '</manifest>', text: `    <uses-permission android:name="android.permission.${name}"${limit} />\n` },
  ];
});

const features = androidFeatures.map((name) => [
  `android.hardware.${name}"`,
  {
    before: '</manifest>',
    text: `    <uses-feature android:name="android.hardware.${name}" android:required="false" />\n`,
  },
]);

const pieces = ({ version, build }) => ({
  'app/src/main/AndroidManifest.xml': {
    [`android:host="${address.host}"`]: {
      before: '<intent-filter>\n                <action android:name="android.intent.action.MAIN" />',
      text: returnAddress,
    },
    // Android 10 lets only such apps write into the downloads
    requestLegacyExternalStorage: {
      before: 'android:supportsRtl=',
      text: 'android:requestLegacyExternalStorage="true"\n        ',
    },
    'xmlns:tools': { before: 'xmlns:android=', text: 'xmlns:tools="http://schemas.android.com/tools" ' },
    // whatever a library says about it
    dataExtractionRules: {
      instead: 'android:allowBackup="true"',
      text: `android:allowBackup="false"
        tools:replace="android:allowBackup"
        android:dataExtractionRules="@xml/data_extraction_rules"`,
    },
    // otherwise whoever changes these settings of the phone meanwhile finds the app at its start, without his entries
    fontScale: { before: 'orientation|keyboardHidden', text: 'fontScale|fontWeightAdjustment|layoutDirection|' },
    default_notification_icon: {
      before: '    </application>',
      text: `
        <meta-data
            android:name="com.google.firebase.messaging.default_notification_icon"
            android:resource="@drawable/ic_notification" />
`,
    },
    [identityApp.android]: {
      before: '</manifest>',
      text: `    <queries>\n        <package android:name="${identityApp.android}" />\n    </queries>\n`,
    },
    ...Object.fromEntries([...permissions, ...features]),
  },
  [`${resources}/values/ic_launcher_background.xml`]: {
    ic_launcher_background: { instead: '#FFFFFF', text: ground },
  },
  [`${resources}/values/styles.xml`]: {
    // the app stands between the system's bars, and the window shines through them
    windowBackground: {
      before: '<item name="android:background">@null</item>',
      text: `<item name="android:windowBackground">${StatusBar.backgroundColor}</item>\n        `,
    },
    windowSplashScreenAnimatedIcon: {
      instead: '<item name="android:background">@drawable/splash</item>',
      text: `<item name="windowSplashScreenBackground">@color/ic_launcher_background</item>
        <item name="windowSplashScreenAnimatedIcon">@drawable/splash_icon</item>
        <item name="postSplashScreenTheme">@style/AppTheme.NoActionBar</item>`,
    },
  },
  'variables.gradle': {
    minSdkVersion: { instead: 'minSdkVersion = 24', text: `minSdkVersion = ${oldest.android}` },
  },
  'app/build.gradle': {
    versionCode: { instead: 'versionCode 1\n', text: `versionCode ${build}\n` },
    versionName: { instead: 'versionName "1.0"', text: `versionName "${version}"` },
  },
});

export default {
  files,
  pieces,
  /** The start screen that Capacitor draws in each size, which nothing shows any more. */
  unused: `${resources}/drawable*/splash.png`,
  firebase: 'app/google-services.json',
  tool: 'Android Studio',
};
