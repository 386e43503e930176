/** Pages that lie ahead after a step back; whoever opens another one gives them up. */
const FORWARD_PAGES = '.ion-page:not(.ion-page-hidden) ~ .ion-page *';
/** A request or an account that somebody has begun to fill in; a new start would take it away. */
const UNSAVED_FORMS = `:is(app-request-form-block, app-account-form) form:is(.ng-dirty, .ng-touched):not(${FORWARD_PAGES})`;

let lastFailedUrl: string | undefined;

const getChunkUrl = (error: unknown) =>
  /(?:error loading|Failed to fetch) dynamically imported module: (.*)/.exec(String(error))?.[1];

/** Without its texts or its first page the app has nothing to show: assets/start.js starts it anew, or says so. */
export const reportStartError = (error?: { url?: string }) =>
  dispatchEvent(new CustomEvent('velmoLost', { detail: error?.url ?? getChunkUrl(error) }));

/** Whether a page that could not be fetched opens only after a new start, and that would take nothing away. */
export async function needsReload(error: unknown): Promise<boolean> {
  const chunkUrl = getChunkUrl(error);
  const hasFailedTwice = !!chunkUrl && chunkUrl === lastFailedUrl;
  lastFailedUrl = chunkUrl;
  if (document.querySelector(UNSAVED_FORMS)) return false;
  return (hasFailedTwice && (await isScriptAvailable(chunkUrl))) || hasNewVersion();
}

/**
 * Whether a script can be fetched. Firefox, and Chromium until its version 153, remember a file of the app that they could
 * not fetch, and never ask for it again: its page stays shut though the file is there by now.
 */
export async function isScriptAvailable(url: string) {
  const response = await fetchUncached(url);
  return !!response?.headers.get('Content-Type')?.includes('javascript');
}

/** The server may have a newer version by now, and no longer the files of this one. */
async function hasNewVersion() {
  const response = await fetchUncached(location.href);
  const mainScript = /main-[\w-]+\.js/.exec((await response?.text()) ?? '')?.[0];
  return !!mainScript && !document.querySelector(`script[src="${mainScript}"]`);
}

/** Nothing where the line is down, or somebody else answers in place of the server. */
async function fetchUncached(url: string) {
  const response = await fetch(url, { cache: 'no-cache', signal: AbortSignal.timeout(3000) }).catch(() => undefined);
  return response?.ok ? response : undefined;
}
