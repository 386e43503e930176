/** Pages that lie ahead after a step back; whoever opens another one gives them up. */
const AHEAD = '.ion-page:not(.ion-page-hidden) ~ .ion-page *';
/** A request or an account that somebody has begun to fill in; a new start would take it away. */
const BEGUN = `:is(app-request-form-block, app-account-form) form:is(.ng-dirty, .ng-touched):not(${AHEAD})`;

let lost: string | undefined;

/**
 * Firefox remembers a file of the app that it could not fetch, and never asks for it again: its page stays shut until the
 * app starts anew. Tells whether a page has failed for the second time though its file is there by now, and whether a new
 * start would take nothing away.
 */
export async function isForgotten(failure: unknown): Promise<boolean> {
  const file = /error loading dynamically imported module: (.*)/.exec(String(failure))?.[1];
  const isSecond = file === lost;
  lost = file;
  if (!file || !isSecond || document.querySelector(BEGUN)) return false;
  const answer = await fetch(file, { signal: AbortSignal.timeout(3000) }).catch(() => undefined);
  return !!answer?.ok && !!answer.headers.get('Content-Type')?.includes('javascript');
}
