// The settings of the Android and iOS projects. capacitor.config.json contains the app name, the status bar colours and
// the minimum Android web view, and package.json contains the version.

/**
 * The oldest supported systems: the API level of Android, and the version of iOS. Older versions of Android cannot
 * install a recent web view.
 */
export const minVersions = { android: 26, ios: '16.4' };

/** The logo of the app on a background with one colour. */
export const appIcon = 'public/assets/icon/app-icon.svg';

/**
 * The URL with which the app of the national digital identity returns to this app. Android distinguishes between upper
 * and lower case.
 */
export const returnUrl = { schemes: ['velmo', 'VELMO'], host: 'com.velmo.apps' };

/**
 * The package name and URL scheme of the app of the national digital identity. The sign-in checks whether it is
 * installed.
 */
export const identityApp = { android: 'ae.uaepass.mainapp', ios: 'uaepass' };

/** The permissions of the Android app. `upTo` is the last API level that needs the permission. */
export const androidPermissions = {
  ACCESS_COARSE_LOCATION: {},
  ACCESS_FINE_LOCATION: {},
  READ_EXTERNAL_STORAGE: { upTo: 32 },
  WRITE_EXTERNAL_STORAGE: { upTo: 29 },
  POST_NOTIFICATIONS: {},
};

/**
 * Hardware that the app can use but does not need. Without this list, the app store would hide the app from phones
 * without it.
 */
export const androidFeatures = ['camera', 'camera.autofocus', 'location'];

const position = { en: 'Shows the mosques near you.', ar: 'لعرض المساجد القريبة منك.' };

/** The texts with which iOS asks the user for permissions. */
export const iosPermissions = {
  NSLocationWhenInUseUsageDescription: position,
  // The app never asks for this permission, but the App Store requires the text.
  NSLocationAlwaysAndWhenInUseUsageDescription: position,
  NSCameraUsageDescription: {
    en: 'Takes pictures of the documents that you attach to a request.',
    ar: 'لتصوير المستندات التي ترفقها بالطلب.',
  },
  NSMicrophoneUsageDescription: {
    en: 'Records the sound of the videos that you take.',
    ar: 'لتسجيل الصوت في مقاطع الفيديو التي تصورها.',
  },
  NSPhotoLibraryAddUsageDescription: {
    en: 'Saves pictures from the app among your photos.',
    ar: 'لحفظ الصور من التطبيق ضمن صورك.',
  },
};
