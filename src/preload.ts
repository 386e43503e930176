import { files } from './app/files';

// The build puts this small file before the app: the texts are on their way while the app itself still loads.
const href = files[document.documentElement.lang];
document.head.append(
  Object.assign(document.createElement('link'), { rel: 'preload', as: 'fetch', crossOrigin: 'anonymous', href }),
);
