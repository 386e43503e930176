import { drawIcon } from './icon.mjs';
import { identityApp, iosPermissions, minVersions, returnUrl } from './settings.mjs';

const languages = ['en', 'ar'];

const createPropertyList = (content) => `<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
<plist version="1.0">
<dict>
${content}
</dict>
</plist>
`;

/** Declares why the app reads the dates of files: it reads only those in its own folder. */
const privacyManifest = createPropertyList(`	<key>NSPrivacyAccessedAPITypes</key>
	<array>
		<dict>
			<key>NSPrivacyAccessedAPIType</key>
			<string>NSPrivacyAccessedAPICategoryFileTimestamp</string>
			<key>NSPrivacyAccessedAPITypeReasons</key>
			<array>
				<string>C617.1</string>
			</array>
		</dict>
	</array>`);

async function createFiles({ hasPushMessages }) {
  const files = {
    'App/App/Assets.xcassets/AppIcon.appiconset/AppIcon-512@2x.png': await drawIcon(1024, 1, 0),
    'App/App/PrivacyInfo.xcprivacy': privacyManifest,
  };
  const splashScreen = await drawIcon(2732, 0.25, 0);
  for (const suffix of ['', '-1', '-2'])
    files[`App/App/Assets.xcassets/Splash.imageset/splash-2732x2732${suffix}.png`] = splashScreen;
  for (const language of languages) {
    const texts = Object.entries(iosPermissions).map(([name, text]) => `"${name}" = "${text[language]}";\n`);
    files[`App/App/${language}.lproj/InfoPlist.strings`] = texts.join('');
  }
  if (hasPushMessages)
    files['App/App/App.entitlements'] = createPropertyList(
      '\t<key>aps-environment</key>\n\t<string>development</string>',
    );
  return files;
}

const createStringArray = (...values) =>
  `<array>\n${values.map((value) => `\t\t<string>${value}</string>\n`).join('')}\t</array>`;

/** The entries that this project adds to the Info.plist of Capacitor. */
const infoEntries = {
  CFBundleURLTypes: `<array>
		<dict>
			<key>CFBundleURLName</key>
			<string>${returnUrl.host}</string>
			<key>CFBundleURLSchemes</key>
			<array>
				<string>${returnUrl.schemes[0]}</string>
			</array>
		</dict>
	</array>`,
  LSApplicationQueriesSchemes: createStringArray(identityApp.ios),
  // Shows the downloads of the app in the Files app.
  UIFileSharingEnabled: '<true/>',
  LSSupportsOpeningDocumentsInPlace: '<true/>',
  ...Object.fromEntries(Object.entries(iosPermissions).map(([name, { en }]) => [name, `<string>${en}</string>`])),
};

/** The IDs of the added files in the Xcode project. */
const fileIds = {
  infoTexts: 'AA56454C4D4F000000000001',
  privacyManifest: 'AA56454C4D4F000000000002',
  firebaseConfig: 'AA56454C4D4F000000000003',
  en: 'AA56454C4D4F000000000004',
  ar: 'AA56454C4D4F000000000005',
};

/** Returns the edits that add the generated files to the Xcode project. */
function getXcodeEdits(hasPushMessages) {
  const edits = {};
  const insertBefore = (anchor, text) => {
    // Xcode gives the same file another ID if the user adds it. The comment with the file name identifies the line.
    const [name] = /\/\* .+? \*\/(,| =)/.exec(text) ?? [text];
    edits[name] = { insertBefore: anchor, text };
  };
  const addObject = (type, text) => insertBefore(`/* End ${type} section */`, `\t\t${text}\n`);
  const addFileReference = (id, name, fileType, path) => {
    const location = path ? `name = ${name}; path = ${path}` : `path = ${name}`;
    addObject(
      'PBXFileReference',
      `${id} /* ${name} */ = {isa = PBXFileReference; lastKnownFileType = ${fileType}; ${location}; sourceTree = "<group>"; };`,
    );
  };
  const addToApp = (id, name) => {
    const buildFileId = id.replace('AA', 'BB');
    addObject(
      'PBXBuildFile',
      `${buildFileId} /* ${name} in Resources */ = {isa = PBXBuildFile; fileRef = ${id} /* ${name} */; };`,
    );
    insertBefore(
      '\t\t\t\t504EC30F1FED79650016851F /* Assets.xcassets in Resources */,',
      `\t\t\t\t${buildFileId} /* ${name} in Resources */,\n`,
    );
    insertBefore('\t\t\t\t504EC30E1FED79650016851F /* Assets.xcassets */,', `\t\t\t\t${id} /* ${name} */,\n`);
  };

  for (const language of languages)
    addFileReference(fileIds[language], language, 'text.plist.strings', `${language}.lproj/InfoPlist.strings`);
  const translations = languages.map((language) => `\t\t\t\t${fileIds[language]} /* ${language} */,\n`).join('');
  addObject(
    'PBXVariantGroup',
    `${fileIds.infoTexts} /* InfoPlist.strings */ = {
			isa = PBXVariantGroup;
			children = (\n${translations}\t\t\t);
			name = InfoPlist.strings;
			sourceTree = "<group>";
		};`,
  );
  insertBefore('\t\t\t\tBase,\n\t\t\t);', '\t\t\t\tar,\n');
  addToApp(fileIds.infoTexts, 'InfoPlist.strings');
  addFileReference(fileIds.privacyManifest, 'PrivacyInfo.xcprivacy', 'text.xml');
  addToApp(fileIds.privacyManifest, 'PrivacyInfo.xcprivacy');

  if (hasPushMessages) {
    addFileReference(fileIds.firebaseConfig, 'GoogleService-Info.plist', 'text.plist.xml');
    addToApp(fileIds.firebaseConfig, 'GoogleService-Info.plist');
    insertBefore(
      '\t\t\t\tINFOPLIST_FILE = App/Info.plist;',
      '\t\t\t\tCODE_SIGN_ENTITLEMENTS = App/App.entitlements;\n',
    );
  }
  return edits;
}

/** The Swift code that forwards the push message token to the Capacitor plugin. */
const pushMessageHandlers = `    func application(_ application: UIApplication, didRegisterForRemoteNotificationsWithDeviceToken deviceToken: Data) {
        NotificationCenter.default.post(name: .capacitorDidRegisterForRemoteNotifications, object: deviceToken)
    }

    func application(_ application: UIApplication, didFailToRegisterForRemoteNotificationsWithError error: Error) {
        NotificationCenter.default.post(name: .capacitorDidFailToRegisterForRemoteNotifications, object: error)
    }

`;

const getEdits = ({ version, build, hasPushMessages }) => ({
  'App/App/Info.plist': Object.fromEntries(
    Object.entries(infoEntries).map(([name, value]) => [
      `<key>${name}</key>`,
      { insertBefore: '</dict>\n</plist>', text: `\t<key>${name}</key>\n\t${value}\n` },
    ]),
  ),
  'App/App/AppDelegate.swift': {
    didRegisterForRemoteNotificationsWithDeviceToken: {
      insertBefore:
        '    func application(_ application: UIApplication,\n                     configurationForConnecting',
      text: pushMessageHandlers,
    },
  },
  'App/App.xcodeproj/project.pbxproj': {
    MARKETING_VERSION: { replace: 'MARKETING_VERSION = 1.0;', text: `MARKETING_VERSION = ${version};` },
    IPHONEOS_DEPLOYMENT_TARGET: {
      replace: 'IPHONEOS_DEPLOYMENT_TARGET = 15.0;',
      text: `IPHONEOS_DEPLOYMENT_TARGET = ${minVersions.ios};`,
    },
    CURRENT_PROJECT_VERSION: { replace: 'CURRENT_PROJECT_VERSION = 1;', text: `CURRENT_PROJECT_VERSION = ${build};` },
    ...getXcodeEdits(hasPushMessages),
  },
});

export default { createFiles, getEdits, firebaseFile: 'App/App/GoogleService-Info.plist', editor: 'Xcode' };
