import { assetUrls } from './app/asset-urls';

// Preloads the translations while the browser is still loading the app. For this purpose, the build adds this small
// file as a separate script.
// The build config names the file without its extension. Otherwise the build would take it for a polyfill like zone.js
// and rewrite every "await".
const href = assetUrls[document.documentElement.lang];
document.head.append(
  Object.assign(document.createElement('link'), { rel: 'preload', as: 'fetch', crossOrigin: 'anonymous', href }),
);
