import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { EMPTY } from 'rxjs';
import { PageFocus } from './page-focus';

describe('PageFocus', () => {
  const openPage = (markup: string) => {
    document.body.innerHTML = `<div class="ion-page">${markup}</div>`;
    document.querySelector('.ion-page')!.dispatchEvent(new Event('ionViewDidEnter'));
    return document.querySelector('h1')!;
  };

  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [{ provide: TranslateService, useValue: { instant: () => 'Velmo', onLangChange: EMPTY } }],
    });
    TestBed.inject(PageFocus).startManagingFocus();
  });

  it('focuses the heading of a new page, and adds its text to the document title', () => {
    const heading = openPage('<h1>Mosques</h1>');
    expect(document.activeElement).toBe(heading);
    expect(document.title).toBe('Mosques – Velmo');
    expect(heading.getAttribute('aria-live')).toBeNull();
    expect([heading, openPage('<h1 tabindex="0">App Tips</h1>')].map(({ tabIndex }) => tabIndex)).toEqual([-1, 0]);
  });

  it('restores the focus on a link of the previous page, even if the page loads its links again', async () => {
    const links = '<a href="#1">Details</a><a href="#2">Details</a>';
    const heading = openPage(`<h1>Mosques</h1><div>${links}</div>`);
    const [page, list] = ['.ion-page', 'div div'].map((selector) => document.querySelector(selector)!);
    page.querySelectorAll('a')[1].focus();
    const otherButton = document.body.appendChild(document.createElement('button'));
    otherButton.focus();

    page.dispatchEvent(new Event('ionViewDidEnter'));
    list.innerHTML = '';
    await vi.waitFor(() => expect(document.activeElement).toBe(heading));
    list.innerHTML = links;
    await vi.waitFor(() => expect(document.activeElement).toBe(page.querySelectorAll('a')[1]));

    // The user has not left the page since, so the element that contains the removed link gets the focus.
    list.innerHTML = links;
    await vi.waitFor(() => expect(document.activeElement).toBe(list));
  });

  describe('after a modal has closed', () => {
    let modal: HTMLElement;
    beforeEach(() => {
      openPage('<h1></h1><button></button><input />');
      modal = document.body.appendChild(document.createElement('ion-modal'));
      modal.tabIndex = -1;
      modal.focus();
    });

    it('ignores Enter and Space for a moment on the button that regains the focus, but accepts all keys in an input', async () => {
      /** Focuses an element and presses a key. Returns false if the app prevents the default action of the key. */
      const pressKey = (element: HTMLElement, key = 'Enter') => {
        element.focus();
        return element.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }));
      };
      const [button, input] = document.querySelectorAll<HTMLElement>('button, input');
      expect([pressKey(button), pressKey(button, ' '), pressKey(button, 'Tab')]).toEqual([false, false, true]);
      modal.focus();
      expect(pressKey(input)).toBe(true);
      expect(pressKey(button), 'accepts Enter if the user has moved the focus to the button').toBe(true);
      modal.focus();
      pressKey(button);
      await new Promise((resolve) => setTimeout(resolve, 600));
      expect(pressKey(button)).toBe(true);
    });

    it('does not restore the focus if the page has already focused another element', async () => {
      const [button, input] = document.querySelectorAll<HTMLElement>('button, input');
      const closingModal = Object.assign(modal as HTMLIonModalElement, { onWillDismiss: async () => ({}) });
      TestBed.inject(PageFocus).restoreFocusAfterModal(closingModal, button);
      input.focus();
      await new Promise((resolve) => setTimeout(resolve, 10));
      expect(document.activeElement).toBe(input);
    });
  });

  it('announces a heading that is loaded later, and does not move the focus to it', async () => {
    const heading = openPage('<h1></h1><button></button>');
    const button = document.querySelector('button')!;
    button.focus();
    expect(heading.getAttribute('aria-live')).toBe('polite');
    heading.textContent = 'Fatwa Request';
    await vi.waitFor(() => expect(document.title).toBe('Fatwa Request – Velmo'));
    expect(document.activeElement).toBe(button);
  });
});
