import { OptionItem } from '../../api/shared';
import { getSearchWords } from '../../common/input-normalization';
import { typesCharacter } from '../../device/keyboard.service';

/** Milliseconds without a key event after which the next letter can start a new search in a list of options. */
export const TYPE_AHEAD_PAUSE = 1000;

/**
 * Returns the names under which the user can find an option. The Arabic article is optional: "هند" also finds "الهند".
 */
function getSearchNames({ label = '' }: OptionItem): string[] {
  const name = getSearchWords(label).join(' ');
  const nameWithoutArticle = name.replace(/^ال(?=..)/, '');
  return [name, nameWithoutArticle];
}

/** Returns the options whose name is the typed text. If there are none, returns all options that start with the text. */
function findMatches(typedText: string, options: OptionItem[]): OptionItem[] {
  const words = getSearchWords(typedText);
  const hasOnlyPunctuation = !!typedText && !words.length;
  if (hasOnlyPunctuation) return [];
  // A space at the end means that the last word is complete: "South " does not match "Southern".
  const searchText = words.join(' ') + (typedText.endsWith(' ') ? ' ' : '');
  const exactMatches = options.filter((option) => getSearchNames(option).includes(searchText));
  if (exactMatches.length) return exactMatches;
  return options.filter((option) => getSearchNames(option).some((name) => name.startsWith(searchText)));
}

/** Returns the option with exactly this name, or the first option whose name starts with the text. */
export const findOption = (text: string, options: OptionItem[]): OptionItem | undefined =>
  findMatches(text, options)[0];

/** Returns the only option that matches a text, or undefined if several options match. */
export function findUniqueOption(text: string, options: OptionItem[]): OptionItem | undefined {
  const matches = findMatches(text, options);
  return matches.length === 1 ? matches[0] : undefined;
}

/** How long `queueKeys()` waits for a modal to open, in milliseconds. */
const OPENING_TIMEOUT = 10_000;

/**
 * Queues the keys that the user presses while a modal opens, and replays them in the modal. The user can therefore open
 * a list with a key and type the name of an option at once.
 */
export function queueKeys(detectChanges: () => void) {
  const opener = document.activeElement;
  const queuedEvents: KeyboardEvent[] = [];
  const listeners = new AbortController();

  const queueKey = (event: KeyboardEvent) => {
    if (!isKeyForOpeningModal(event, opener)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    if (!event.repeat) queuedEvents.push(event);
  };
  const replayKeys = ({ target: modal }: Event) => {
    listeners.abort();
    for (const event of queuedEvents) {
      dispatchKeyInModal(event, modal as Element);
      detectChanges();
    }
  };

  // In the capture phase, this listener runs before all others and can stop the event.
  window.addEventListener('keydown', queueKey, { capture: true, signal: listeners.signal });
  document.addEventListener('ionModalDidPresent', replayKeys, { signal: listeners.signal });
  setTimeout(() => listeners.abort(), OPENING_TIMEOUT);
}

/**
 * Whether a key press is meant for a modal that is still opening. `opener` is the element that had the focus before.
 */
function isKeyForOpeningModal(event: KeyboardEvent, opener: Element | null): boolean {
  const isSupportedKey = typesCharacter(event) || event.key === 'Enter' || event.key === 'Tab';
  // Ionic moves the focus to the body while the modal opens.
  return isSupportedKey && (event.target === opener || event.target === document.body);
}

/**
 * Dispatches a copy of a key event to the focused element of a modal, or to its title if nothing in it has the focus.
 */
function dispatchKeyInModal(event: KeyboardEvent, modal: Element) {
  const { activeElement } = document;
  const target = modal.contains(activeElement) ? activeElement : modal.querySelector('h1, h2');
  target?.dispatchEvent(new KeyboardEvent('keydown', event));
}
