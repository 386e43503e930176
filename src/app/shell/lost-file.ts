/** Pages that lie ahead after a step back; whoever opens another one gives them up. */
const AHEAD = '.ion-page:not(.ion-page-hidden) ~ .ion-page *';
/** A request or an account that somebody has begun to fill in; a new start would take it away. */
const BEGUN = `:is(app-request-form-block, app-account-form) form:is(.ng-dirty, .ng-touched):not(${AHEAD})`;

let lost: string | undefined;

const fileOf = (failure: unknown) =>
  /(?:error loading|Failed to fetch) dynamically imported module: (.*)/.exec(String(failure))?.[1];

/** Without its texts or its first page the app has nothing to show: assets/start.js starts it anew, or says so. */
export const failStart = (failure?: { url?: string }) =>
  dispatchEvent(new CustomEvent('velmoLost', { detail: failure?.url ?? fileOf(failure) }));

/** Whether a page that could not be fetched opens only after a new start, and that would take nothing away. */
export async function needsNewStart(failure: unknown): Promise<boolean> {
  const file = fileOf(failure);
  const isSecond = !!file && file === lost;
  lost = file;
  if (document.querySelector(BEGUN)) return false;
  return (isSecond && (await isThere(file))) || isReplaced();
}

/**
 * Whether a script can be fetched. Firefox, and Chromium until its version 153, remember a file of the app that they could
 * not fetch, and never ask for it again: its page stays shut though the file is there by now.
 */
export async function isThere(file: string) {
  const answer = await ask(file);
  return !!answer?.headers.get('Content-Type')?.includes('javascript');
}

/** The server may have a newer version by now, and no longer the files of this one. */
async function isReplaced() {
  const answer = await ask(location.href);
  const start = /main-[\w-]+\.js/.exec((await answer?.text()) ?? '')?.[0];
  return !!start && !document.querySelector(`script[src="${start}"]`);
}

/** Nothing where the line is down, or somebody else answers in place of the server. */
async function ask(address: string) {
  const answer = await fetch(address, { cache: 'no-cache', signal: AbortSignal.timeout(3000) }).catch(() => undefined);
  return answer?.ok ? answer : undefined;
}
