/**
 * Selects the elements of pages from which the user has navigated back. Forms on these pages do not count as unsaved,
 * because the next navigation discards them.
 */
const FORWARD_PAGES = '.ion-page:not(.ion-page-hidden) ~ .ion-page *';
/** Selects request and account forms with unsaved changes, because a reload would discard the changes. */
const UNSAVED_FORMS = `:is(app-request-form-block, app-account-form) form:is(.ng-dirty, .ng-touched):not(${FORWARD_PAGES})`;

let lastFailedUrl: string | undefined;

/** Returns the URL of the chunk from the error of a failed import, if any. */
const getChunkUrl = (error: unknown) =>
  /(?:error loading|Failed to fetch) dynamically imported module: (.*)/.exec(String(error))?.[1];

/**
 * Reports that the translations or the first page could not be loaded, so that `assets/start.js` reloads the app or
 * shows an error.
 */
export const reportStartError = (error?: { url?: string }) =>
  dispatchEvent(new CustomEvent('velmoLost', { detail: error?.url ?? getChunkUrl(error) }));

/**
 * Whether the app must reload because the chunk of a page is not available. Returns false if a form has unsaved
 * changes.
 */
export async function needsReload(error: unknown): Promise<boolean> {
  const chunkUrl = getChunkUrl(error);
  const hasFailedTwice = !!chunkUrl && chunkUrl === lastFailedUrl;
  lastFailedUrl = chunkUrl;
  if (document.querySelector(UNSAVED_FORMS)) return false;
  // If the server delivers the chunk but the import fails again, the browser has cached the first error.
  const isFailureCached = hasFailedTwice && (await isScriptAvailable(chunkUrl));
  return isFailureCached || hasNewVersion();
}

/**
 * Whether the server delivers a script. If the import of such a script still fails, the browser has cached an earlier
 * error.
 */
export async function isScriptAvailable(url: string) {
  const response = await fetchUncached(url);
  return !!response?.headers.get('Content-Type')?.includes('javascript');
}

/**
 * Whether the server has a newer version of the app than the running one. The server may have deleted the chunks of the
 * running version then.
 */
async function hasNewVersion() {
  const response = await fetchUncached(location.href);
  const html = (await response?.text()) ?? '';
  const [mainScript] = /main-[\w-]+\.js/.exec(html) ?? [];
  return !!mainScript && !document.querySelector(`script[src="${mainScript}"]`);
}

/**
 * Fetches a URL without the browser cache. Resolves with `undefined` if the request fails or takes more than 3 seconds.
 */
async function fetchUncached(url: string) {
  const response = await fetch(url, { cache: 'no-cache', signal: AbortSignal.timeout(3000) }).catch(() => undefined);
  return response?.ok ? response : undefined;
}
