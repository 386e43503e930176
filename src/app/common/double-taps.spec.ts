import { ignoreDoubleTaps } from './double-taps';

type Tap = [elementId: string, time: number, options?: { x?: number; pointerType?: string }];

describe('ignoreDoubleTaps', () => {
  const page = document.implementation.createHTMLDocument();
  page.body.innerHTML = `
    <button id="confirm">Confirm</button><button id="cancel">Cancel</button><p id="text"></p>
    <app-header-with-backarrow><ion-button id="back"></ion-button></app-header-with-backarrow>
    <app-header-with-backarrow><ion-button id="back-of-previous-page"></ion-button></app-header-with-backarrow>
    <div role="slider"><div id="first-row"></div><div id="second-row"></div></div>`;
  for (const button of page.querySelectorAll('ion-button'))
    button.attachShadow({ mode: 'open' }).innerHTML = '<button></button>';
  ignoreDoubleTaps(page);
  const clickedControls: string[] = [];
  page.addEventListener('click', (event) => {
    const { id } = event.target as Element;
    if (!event.defaultPrevented && id !== 'text') clickedControls.push(id);
  });

  /** Dispatches an event at the given time in milliseconds. */
  const dispatch = (target: Element, event: Event, time: number) =>
    target.dispatchEvent(Object.defineProperty(event, 'timeStamp', { value: time }));

  /** A touch that starts at `time` and ends 0.3 seconds later, because the fingers of some people stay on the screen. */
  const tap = ([id, time, { x = 0, pointerType = 'touch' } = {}]: Tap) => {
    const control = page.getElementById(id)!;
    const element = control.shadowRoot?.firstElementChild ?? control;
    dispatch(element, new PointerEvent('pointerdown', { pointerType, bubbles: true, composed: true }), time);
    dispatch(
      element,
      new MouseEvent('click', { clientX: x, bubbles: true, composed: true, cancelable: true }),
      time + 300,
    );
  };

  let start = 0;
  it.each<{ case: string; taps: Tap[]; expected: string[] }>([
    {
      case: 'ignores quick taps on another control until the user pauses',
      taps: [
        ['confirm', 0],
        ['cancel', 700, { x: 15 }],
        ['cancel', 1400],
        ['cancel', 2300],
      ],
      expected: ['confirm', 'cancel'],
    },
    {
      case: 'accepts the third quick tap on the rows of a picker',
      taps: [
        ['first-row', 0],
        ['second-row', 400],
        ['second-row', 800],
      ],
      expected: ['first-row', 'second-row'],
    },
    {
      case: 'accepts several quick taps on the same control',
      taps: [
        ['confirm', 0],
        ['confirm', 400],
      ],
      expected: ['confirm', 'confirm'],
    },
    {
      case: 'accepts the third quick tap on the back buttons of several pages',
      taps: [
        ['back', 0],
        ['back-of-previous-page', 400],
        ['back-of-previous-page', 800],
      ],
      expected: ['back', 'back-of-previous-page'],
    },
    {
      case: 'ignores the rows of a picker that opens under the finger',
      taps: [
        ['confirm', 0],
        ['first-row', 400],
        ['first-row', 800],
      ],
      expected: ['confirm'],
    },
    {
      case: 'compares later taps with the first one that has hit a control',
      taps: [
        ['text', 0],
        ['confirm', 400],
        ['cancel', 800],
      ],
      expected: ['confirm'],
    },
    {
      case: 'accepts a later tap',
      taps: [
        ['confirm', 0],
        ['cancel', 900],
      ],
      expected: ['confirm', 'cancel'],
    },
    {
      case: 'accepts a quick tap at another position',
      taps: [
        ['confirm', 0],
        ['cancel', 400, { x: 40 }],
      ],
      expected: ['confirm', 'cancel'],
    },
    {
      case: 'accepts a double click with the mouse',
      taps: [
        ['confirm', 0, { pointerType: 'mouse' }],
        ['cancel', 400, { pointerType: 'mouse' }],
      ],
      expected: ['confirm', 'cancel'],
    },
  ])('$case', ({ taps, expected }) => {
    clickedControls.length = 0;
    start += 10_000;
    for (const [control, time, options] of taps) tap([control, start + time, options]);
    expect(clickedControls).toEqual(expected);
  });
});
