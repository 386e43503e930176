import { environment, settings } from '../src/app/settings.ts';

const target = `http://localhost:${process.env.BACKOFFICE_PORT ?? 4300}`;
/** What the settings expect at the app's own address, but for its own files; without a browser that is http://localhost:4200. */
const paths = JSON.stringify([environment, settings]).match(/(?<=\/localhost:4200)\/[\w-]+(?![\w.-])/g) ?? [];

/** Lets `ng serve` pass on what the local back office answers, so that the app finds everything at its own address. */
export default Object.fromEntries(['/control', ...paths].map((path) => [path, { target }]));
