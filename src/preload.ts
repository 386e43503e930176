import { assetUrls } from './app/asset-urls';

// The build puts this small file before the app: the texts are on their way while the app itself still loads.
// It is named there without its ending: next to a polyfill that might be zone.js, the build would rewrite every "await".
const href = assetUrls[document.documentElement.lang];
document.head.append(
  Object.assign(document.createElement('link'), { rel: 'preload', as: 'fetch', crossOrigin: 'anonymous', href }),
);
