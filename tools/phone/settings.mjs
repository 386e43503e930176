// What the app needs of a phone. The name of the app, the colours of the status bar and the oldest web view of Android
// stand in capacitor.config.json, its version in package.json.

/** The oldest systems that can run the app: Android by its API level, whose web view can still be brought up to date. */
export const minVersions = { android: 26, ios: '16.4' };

/** The mark of the app, on a ground of one colour. */
export const appIcon = 'public/assets/icon/app-icon.svg';

/** The address with which the app of the national digital identity returns here. Android tells its capitals apart. */
export const returnUrl = { schemes: ['velmo', 'VELMO'], host: 'com.velmo.apps' };

/** The app of the national digital identity, for which the sign-in looks. */
export const identityApp = { android: 'ae.uaepass.mainapp', ios: 'uaepass' };

/** What Android asks the user for; storage only up to the given version, since newer ones do without. */
export const androidPermissions = {
  ACCESS_COARSE_LOCATION: {},
  ACCESS_FINE_LOCATION: {},
  READ_EXTERNAL_STORAGE: { upTo: 32 },
  WRITE_EXTERNAL_STORAGE: { upTo: 29 },
  POST_NOTIFICATIONS: {},
};

/** What the app can do without; otherwise the store takes it from the permissions, and hides the app where it's missing. */
export const androidFeatures = ['camera', 'camera.autofocus', 'location'];

const position = { en: 'Shows the mosques near you.', ar: 'لعرض المساجد القريبة منك.' };

/** With which words iOS asks the user. */
export const iosPermissions = {
  NSLocationWhenInUseUsageDescription: position,
  // never asked, but the store wants it of every app that can tell a position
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
