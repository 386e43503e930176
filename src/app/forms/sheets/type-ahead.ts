import { OptionItem } from '../../api/shared';
import { getSearchWords } from '../../common/input-normalization';
import { typesCharacter } from '../../device/keyboard.service';

/** So many milliseconds lie at most between two letters of one name. */
export const TYPE_AHEAD_PAUSE = 1000;

/** The choices that are called so, else those that begin so. "الهند" is called "هند", too, and none is called "-". */
function findMatches(text: string, options: OptionItem[]): OptionItem[] {
  const words = getSearchWords(text);
  if (text && !words.length) return [];
  const name = words.join(' ') + (text.endsWith(' ') ? ' ' : '');
  const names = options.map(({ label = '' }) => {
    const fullName = getSearchWords(label).join(' ');
    return [fullName, fullName.replace(/^ال(?=..)/, '')];
  });
  const exactMatches = options.filter((_, index) => names[index].includes(name));
  return exactMatches.length
    ? exactMatches
    : options.filter((_, index) => names[index].some((one) => one.startsWith(name)));
}

/** The choice that is called so, else the first one that begins so. */
export const findOption = (text: string, options: OptionItem[]): OptionItem | undefined =>
  findMatches(text, options)[0];

/** The choice that is called so, else the one that begins so, if there is but one: anything else is a guess. */
export function findUniqueOption(text: string, options: OptionItem[]): OptionItem | undefined {
  const [only, other] = findMatches(text, options);
  return other ? undefined : only;
}

/** In how many milliseconds a sheet opens, also on a slow machine that does other things. */
const OPENING_TIMEOUT = 10_000;

/** Whoever opens a sheet by a key types on at once: what he presses there meanwhile waits for the sheet. */
export function queueKeys(render: () => void) {
  const opener = document.activeElement;
  const keys: KeyboardEvent[] = [];
  const abortController = new AbortController();
  const { signal } = abortController;
  const queueKey = (key: KeyboardEvent) => {
    // the kit takes the focus from it on the way
    const isForSheet = key.target === opener || key.target === document.body;
    if (!isForSheet || !(typesCharacter(key) || key.key === 'Enter' || key.key === 'Tab')) return;
    key.preventDefault();
    key.stopImmediatePropagation();
    if (!key.repeat) keys.push(key);
  };
  const replayKeys = ({ target }: Event) => {
    abortController.abort();
    const sheet = target as Element;
    for (const key of keys) {
      const { activeElement } = document;
      const focusTarget = sheet.contains(activeElement) ? activeElement : sheet.querySelector('h1, h2');
      focusTarget?.dispatchEvent(new KeyboardEvent('keydown', key));
      render();
    }
  };
  // before anybody else
  window.addEventListener('keydown', queueKey, { capture: true, signal });
  document.addEventListener('ionModalDidPresent', replayKeys, { signal });
  setTimeout(() => abortController.abort(), OPENING_TIMEOUT);
}
