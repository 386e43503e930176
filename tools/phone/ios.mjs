import { draw } from './icon.mjs';
import { address, identityApp, iosPermissions, oldest } from './settings.mjs';

const languages = ['en', 'ar'];

const propertyList = (content) => `<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
<plist version="1.0">
<dict>
${content}
</dict>
</plist>
`;

/** Why the app looks at the dates of files: for those in its own folders. */
const privacy = propertyList(`	<key>NSPrivacyAccessedAPITypes</key>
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

async function files({ push }) {
  const [icon, start] = await Promise.all([draw(1024, 1, 0), draw(2732, 0.25, 0)]);
  const texts = languages.map((language) => [
    `App/App/${language}.lproj/InfoPlist.strings`,
    Object.entries(iosPermissions)
      .map(([name, text]) => `"${name}" = "${text[language]}";\n`)
      .join(''),
  ]);
  return {
    'App/App/Assets.xcassets/AppIcon.appiconset/AppIcon-512@2x.png': icon,
    ...Object.fromEntries(
      ['', '-1', '-2'].map((n) => [`App/App/Assets.xcassets/Splash.imageset/splash-2732x2732${n}.png`, start]),
    ),
    ...Object.fromEntries(texts),
    'App/App/PrivacyInfo.xcprivacy': privacy,
    ...(push && {
      'App/App/App.entitlements': propertyList('	<key>aps-environment</key>\n	<string>development</string>'),
    }),
  };
}

const list = (...values) => `<array>\n${values.map((value) => `\t\t<string>${value}</string>\n`).join('')}\t</array>`;

/** What the property list of the app says beside Capacitor's own entries. */
const entries = {
  CFBundleURLTypes: `<array>
		<dict>
			<key>CFBundleURLName</key>
			<string>${address.host}</string>
			<key>CFBundleURLSchemes</key>
			<array>
				<string>${address.schemes[0]}</string>
			</array>
		</dict>
	</array>`,
  LSApplicationQueriesSchemes: list(identityApp.ios),
  // downloads are found in the system's app for files
  UIFileSharingEnabled: '<true/>',
  LSSupportsOpeningDocumentsInPlace: '<true/>',
  ...Object.fromEntries(Object.entries(iosPermissions).map(([name, { en }]) => [name, `<string>${en}</string>`])),
};

/** The lines by which Xcode knows the files that belong into the app beside Capacitor's own. */
function resources({ push }) {
  const lines = [];
  const add = (before, text) => {
    // whoever has put the file into Xcode himself has the same line with another number
    const [name] = /\/\* .+? \*\/(,| =)/.exec(text) ?? [text];
    lines.push([name, { before, text }]);
  };
  const describe = (kind, text) => add(`/* End ${kind} section */`, `\t\t${text}\n`);
  const refer = (number, name, type, path) =>
    describe(
      'PBXFileReference',
      `${number} /* ${name} */ = {isa = PBXFileReference; lastKnownFileType = ${type}; ` +
        `${path ? `name = ${name}; ` : ''}path = ${path ?? name}; sourceTree = "<group>"; };`,
    );
  const include = (number, name) => {
    const place = number.replace('AA', 'BB');
    describe(
      'PBXBuildFile',
      `${place} /* ${name} in Resources */ = {isa = PBXBuildFile; fileRef = ${number} /* ${name} */; };`,
    );
    add(
      '\t\t\t\t504EC30F1FED79650016851F /* Assets.xcassets in Resources */,',
      `\t\t\t\t${place} /* ${name} in Resources */,\n`,
    );
    add('\t\t\t\t504EC30E1FED79650016851F /* Assets.xcassets */,', `\t\t\t\t${number} /* ${name} */,\n`);
  };

  const [texts, privacyFile, messages, ...ofLanguage] = [1, 2, 3, 4, 5].map((n) => `AA56454C4D4F00000000000${n}`);
  languages.forEach((language, i) =>
    refer(ofLanguage[i], language, 'text.plist.strings', `${language}.lproj/InfoPlist.strings`),
  );
  const children = languages.map((language, i) => `\t\t\t\t${ofLanguage[i]} /* ${language} */,\n`).join('');
  describe(
    'PBXVariantGroup',
    `${texts} /* InfoPlist.strings */ = {
			isa = PBXVariantGroup;
			children = (\n${children}\t\t\t);
			name = InfoPlist.strings;
			sourceTree = "<group>";
		};`,
  );
  add('\t\t\t\tBase,\n\t\t\t);', '\t\t\t\tar,\n');
  include(texts, 'InfoPlist.strings');
  refer(privacyFile, 'PrivacyInfo.xcprivacy', 'text.xml');
  include(privacyFile, 'PrivacyInfo.xcprivacy');
  if (push) {
    refer(messages, 'GoogleService-Info.plist', 'text.plist.xml');
    include(messages, 'GoogleService-Info.plist');
    add('\t\t\t\tINFOPLIST_FILE = App/Info.plist;', '\t\t\t\tCODE_SIGN_ENTITLEMENTS = App/App.entitlements;\n');
  }
  return Object.fromEntries(lines);
}

/** Hands on what the system says about push messages. */
const pushMessages = `    func application(_ application: UIApplication, didRegisterForRemoteNotificationsWithDeviceToken deviceToken: Data) {
        NotificationCenter.default.post(name: .capacitorDidRegisterForRemoteNotifications, object: deviceToken)
    }

    func application(_ application: UIApplication, didFailToRegisterForRemoteNotificationsWithError error: Error) {
        NotificationCenter.default.post(name: .capacitorDidFailToRegisterForRemoteNotifications, object: error)
    }

`;

const pieces = ({ version, build, push }) => ({
  'App/App/Info.plist': Object.fromEntries(
    Object.entries(entries).map(([name, value]) => [
      `<key>${name}</key>`,
      { before: '</dict>\n</plist>', text: `\t<key>${name}</key>\n\t${value}\n` },
    ]),
  ),
  'App/App/AppDelegate.swift': {
    didRegisterForRemoteNotificationsWithDeviceToken: {
      before: '    func application(_ application: UIApplication,\n                     configurationForConnecting',
      text: pushMessages,
    },
  },
  'App/App.xcodeproj/project.pbxproj': {
    MARKETING_VERSION: { instead: 'MARKETING_VERSION = 1.0;', text: `MARKETING_VERSION = ${version};` },
    IPHONEOS_DEPLOYMENT_TARGET: {
      instead: 'IPHONEOS_DEPLOYMENT_TARGET = 15.0;',
      text: `IPHONEOS_DEPLOYMENT_TARGET = ${oldest.ios};`,
    },
    CURRENT_PROJECT_VERSION: { instead: 'CURRENT_PROJECT_VERSION = 1;', text: `CURRENT_PROJECT_VERSION = ${build};` },
    ...resources({ push }),
  },
});

export default { files, pieces, firebase: 'App/App/GoogleService-Info.plist', tool: 'Xcode' };
