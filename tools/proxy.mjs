// Configures `ng serve` to forward the API calls of the app to the local back office.
import { environment, settings } from '../src/app/settings.ts';

const target = `http://localhost:${process.env.BACKOFFICE_PORT ?? 4300}`;

/** Matches the first folder of a URL on the origin of the app, for example "/API". It skips URLs of files. */
const LOCAL_FOLDER = /(?<=\/localhost:4200)\/[\w-]+(?![\w.-])/g;
const paths = JSON.stringify([environment, settings]).match(LOCAL_FOLDER) ?? [];

export default Object.fromEntries(['/control', ...paths].map((path) => [path, { target }]));
