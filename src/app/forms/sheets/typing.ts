import { OptionItem } from '../../api/shared';
import { wordsOf } from '../../common/entries';
import { writes } from '../../device/keyboard.service';

/** So many milliseconds lie at most between two letters of one name. */
export const TYPING = 1000;

/** The choices that are called so, else those that begin so. "الهند" is called "هند", too, and none is called "-". */
function meant(text: string, options: OptionItem[]): OptionItem[] {
  const words = wordsOf(text);
  if (text && !words.length) return [];
  const name = words.join(' ') + (text.endsWith(' ') ? ' ' : '');
  const names = options.map(({ label = '' }) => {
    const whole = wordsOf(label).join(' ');
    return [whole, whole.replace(/^ال(?=..)/, '')];
  });
  const same = options.filter((_, index) => names[index].includes(name));
  return same.length ? same : options.filter((_, index) => names[index].some((one) => one.startsWith(name)));
}

/** The choice that is called so, else the first one that begins so. */
export const called = (text: string, options: OptionItem[]): OptionItem | undefined => meant(text, options)[0];

/** The choice that is called so, else the one that begins so, if there is but one: anything else is a guess. */
export function named(text: string, options: OptionItem[]): OptionItem | undefined {
  const [only, other] = meant(text, options);
  return other ? undefined : only;
}

/** In how many milliseconds a sheet opens, also on a slow machine that does other things. */
const OPENING = 10_000;

/** Whoever opens a sheet by a key types on at once: what he presses there meanwhile waits for the sheet. */
export function holdKeys(draw: () => void) {
  const opener = document.activeElement;
  const keys: KeyboardEvent[] = [];
  const opening = new AbortController();
  const { signal } = opening;
  const hold = (key: KeyboardEvent) => {
    // the kit takes the focus from it on the way
    const isMeant = key.target === opener || key.target === document.body;
    if (!isMeant || !(writes(key) || key.key === 'Enter' || key.key === 'Tab')) return;
    key.preventDefault();
    key.stopImmediatePropagation();
    if (!key.repeat) keys.push(key);
  };
  const goOn = ({ target }: Event) => {
    opening.abort();
    const sheet = target as Element;
    for (const key of keys) {
      const { activeElement } = document;
      const place = sheet.contains(activeElement) ? activeElement : sheet.querySelector('h1, h2');
      place?.dispatchEvent(new KeyboardEvent('keydown', key));
      draw();
    }
  };
  // before anybody else
  window.addEventListener('keydown', hold, { capture: true, signal });
  document.addEventListener('ionModalDidPresent', goOn, { signal });
  setTimeout(() => opening.abort(), OPENING);
}
