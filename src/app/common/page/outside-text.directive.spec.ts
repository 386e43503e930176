/*
 * Renders texts through the directive in a small host component, compares the resulting HTML, and
 * clicks on links to see where they lead. Before each test, a new fixture is built and `render` is
 * bound to it, which sets the text and returns the element with the directive. Only
 * `CommonService` is replaced, so a click is recorded but opens nothing.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { settings } from '../../settings';
import { CommonService } from '../common.service';
import { HtmlTextDirective } from './outside-text.directive';

@Component({ imports: [HtmlTextDirective], template: '<div [appOutsideText]="text()"></div>' })
class TextComponent {
  readonly text = signal<string | null>('');
}

const common = { openInAppBrowser: vi.fn(), openNextPage: vi.fn() };
let render: (typed: string | null) => HTMLElement;

beforeEach(() => {
  // No language is chosen, so the branch for the Arabic app does not run and the expected HTML
  // needs no direction marks.
  TestBed.configureTestingModule({
    providers: [provideTranslateService(), { provide: CommonService, useValue: common }],
  });
  const fixture = TestBed.createComponent(TextComponent);
  render = (typed) => {
    fixture.componentInstance.text.set(typed);
    // The directive writes its HTML in an effect, which runs during change detection. Without this
    // call, the element would still show the previous text.
    fixture.detectChanges();
    return fixture.nativeElement.querySelector('.velmo-outside');
  };
});

// Each row holds a title, the typed text and the expected HTML. For example, "+971 (0)50 123 4567"
// keeps its spelling in the link text, while its `tel:` URL loses the spaces and the "(0)" and
// becomes "+971501234567".
it.each([
  ['the line breaks of plain text', 'First\r\nSecond & <b>third</b>\n', 'First<br>Second &amp; <b>third</b>'],
  [
    'character references in plain text, but no other ampersands',
    'Terms &amp; fees&#58; R&D, ?a=1&copy=2',
    'Terms &amp; fees: R&amp;D, ?a=1&amp;copy=2',
  ],
  [
    'single non-breaking spaces between words as normal spaces',
    'It&nbsp;opens\u00A0at 7:30&nbsp;AM.&nbsp;&nbsp;<b>Please</b>&nbsp;<b>wait</b><p>&nbsp;</p>',
    'It opens at 7:30&nbsp;AM.&nbsp;&nbsp;<b>Please</b> <b>wait</b><p>&nbsp;</p>',
  ],
  ['HTML without additional line breaks', '<p>First\nsecond</p>', '<p>First\nsecond</p>'],
  ['angle brackets that are not part of a tag', 'a < b, <info@velmo.example>', 'a &lt; b, &lt;info@velmo.example&gt;'],
  ['words in angle brackets', 'The <trade licence>\nof A & B', 'The &lt;trade licence&gt;<br>of A &amp; B'],
  [
    'a URL in angle brackets as a link',
    'Pay at <https://a.org/?id=5>',
    'Pay at &lt;<a href="https://a.org/?id=5" dir="ltr">https://a.org/?id=5</a>&gt;',
  ],
  [
    'a URL that starts with a capital letter as a link',
    'Http://a.org/Form',
    '<a href="http://a.org/Form" dir="ltr">Http://a.org/Form</a>',
  ],
  ['words in angle brackets in HTML', '<p>The <IBAN> of <a@b.org></p>', '<p>The &lt;IBAN&gt; of &lt;a@b.org&gt;</p>'],
  [
    'a text from Microsoft Word without its special tags',
    '<p class="MsoNormal" dir="RTL"><o:p></o:p><![if !supportLists]>1.<![endif] -->A</p>',
    '<p>1.A</p>',
  ],
  [
    'a URL that ends with a slash, but no empty tags from Microsoft Word',
    'A<o:p />B<o:p/> <https://a.org/>',
    'AB &lt;<a href="https://a.org/" dir="ltr">https://a.org/</a>&gt;',
  ],
  [
    'HTML without scripts, styles and event handlers',
    '<style>*{color:red}</style><b onclick="x()" style="top:0" class="velmo-unseen">A</b><script>x()</script>',
    '<b>A</b>',
  ],
  ['a text with an unclosed comment', '</div>A<!-- B', 'A'],
  ['only the text of a form', '<form><input name="nextSibling">A</form>', 'A'],
  [
    'images with a complete URL and an alt text',
    '<img src="/a.png" width="9" height="9"><img height="9" src="data:image/png;base64,x">',
    `<img src="${settings.website}a.png" width="9" height="9" alt=""><img height="9" src="data:image/png;base64,x" alt="">`,
  ],
  [
    'a web address as a link',
    'See https://velmo.example/a-b?c&region=1.',
    'See <a href="https://velmo.example/a-b?c&amp;region=1" dir="ltr">https://velmo.example/a-b?c&amp;region=1</a>.',
  ],
  [
    'phone numbers as links, but no other numbers',
    'اتصل ٠٤-٦٠٨٧٧٧٧ أو +971 (0)50 123 4567, 800 600.',
    'اتصل <a href="tel:046087777" dir="ltr">04-6087777</a> أو <a href="tel:+971501234567" dir="ltr">+971 (0)50 123 4567</a>, <a href="tel:800600" dir="ltr">800 600</a>.',
  ],
  ['nothing for a missing text', null, ''],
])('shows %s', (_title, typed, html) => {
  // `innerHTML` writes an ampersand as "&amp;" and a non-breaking space as "&nbsp;", so the
  // expected values contain these even where the typed text has the bare character.
  expect(render(typed).innerHTML).toBe(html);
});

// Each row joins several numbers, so a single one taken for a phone number fails it.
it.each([
  'V-100672, 784-1985-1234567-1, 05-03-2026 10 AM, 60000, 12.05.2026',
  'AE07 0331 2345 6789 0123 456, AE070331234567890123456, INV-0501234567',
])('creates no phone link in "%s"', (typed) => {
  expect(render(typed).querySelector('a')).toBeNull();
});

it('opens either a link in the text or the link around the text, but not both', () => {
  const card = document.createElement('a');
  card.href = '#/faq';
  const openCard = vi.fn((event: Event) => event.preventDefault());
  card.addEventListener('click', openCard);
  const text = render('A <a href="#/contact-us">B</a>');
  text.replaceWith(card);
  card.append(text);
  // The nearest link around this click is the card, which contains the text, so the directive
  // leaves the event alone and it bubbles to the card.
  text.click();
  expect(openCard).toHaveBeenCalledOnce();
  expect(common.openNextPage).not.toHaveBeenCalled();
  text.querySelector('a')!.click();
  expect(openCard).toHaveBeenCalledOnce();
  expect(common.openNextPage).toHaveBeenCalledExactlyOnceWith('/contact-us');
});

// The second value is the URL expected in the in-app browser, the third the path expected in
// `openNextPage`. Rows with neither expect the directive to leave the click to the browser.
it.each([
  ['www.velmo.example/forms', 'https://www.velmo.example/forms'],
  ['/ar/page', `${settings.website}ar/page`],
  ['form.pdf', `${settings.website}form.pdf`],
  ['#/contact-us', undefined, '/contact-us'],
  ['tel:800-600'],
  ['#top'],
  ['javascript:x()'],
  ['data:image/svg+xml,x'],
])('handles a click on a link to "%s"', (typed, externalUrl?: string, appUrl?: string) => {
  // The click starts at the bold text, so the directive has to find the link among the ancestors
  // of the target.
  const link = render(`<a href="${typed}"><b>A</b></a>`).querySelector('b')!;
  const click = new MouseEvent('click', { bubbles: true, cancelable: true });
  link.dispatchEvent(click);
  expect(click.defaultPrevented).toBe(!!(externalUrl ?? appUrl));
  // `splice(0)` returns the recorded calls and also empties the list, so the next row does not see
  // them.
  expect(common.openInAppBrowser.mock.calls.splice(0)).toEqual(externalUrl ? [[externalUrl]] : []);
  expect(common.openNextPage.mock.calls.splice(0)).toEqual(appUrl ? [[appUrl]] : []);
});
