import { assetUrls } from './app/asset-urls';

// The build loads this small file before the app, so that the browser loads the translations and the app at the same
// time. The build config names this file without its extension. Otherwise the build would take it for a polyfill like
// zone.js and rewrite every "await".
const href = assetUrls[document.documentElement.lang];
document.head.append(
  Object.assign(document.createElement('link'), { rel: 'preload', as: 'fetch', crossOrigin: 'anonymous', href }),
);
