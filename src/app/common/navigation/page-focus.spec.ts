import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { EMPTY } from 'rxjs';
import { PageFocus } from './page-focus';

describe('PageAnnouncer', () => {
  const openPage = (markup: string) => {
    document.body.innerHTML = `<div class="ion-page">${markup}</div>`;
    document.querySelector('.ion-page')!.dispatchEvent(new Event('ionViewDidEnter'));
    return document.querySelector('h1')!;
  };

  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [{ provide: TranslateService, useValue: { instant: () => 'Velmo', onLangChange: EMPTY } }],
    });
    TestBed.inject(PageFocus).start();
  });

  it('names a page by its heading, which takes the focus', () => {
    const heading = openPage('<h1>Mosques</h1>');
    expect(document.activeElement).toBe(heading);
    expect(document.title).toBe('Mosques – Velmo');
    expect(heading.getAttribute('aria-live')).toBeNull();
    expect([heading, openPage('<h1 tabindex="0">App Tips</h1>')].map(({ tabIndex }) => tabIndex)).toEqual([-1, 0]);
  });

  it('gives the focus back to what a page draws anew when it is returned to', async () => {
    const links = '<a href="#1">Details</a><a href="#2">Details</a>';
    const heading = openPage(`<h1>Mosques</h1><div>${links}</div>`);
    const [page, list] = ['.ion-page', 'div div'].map((selector) => document.querySelector(selector)!);
    page.querySelectorAll('a')[1].focus();
    const other = document.body.appendChild(document.createElement('button'));
    other.focus();

    page.dispatchEvent(new Event('ionViewDidEnter'));
    list.innerHTML = '';
    await vi.waitFor(() => expect(document.activeElement).toBe(heading));
    list.innerHTML = links;
    await vi.waitFor(() => expect(document.activeElement).toBe(page.querySelectorAll('a')[1]));

    // what goes now was not left on another page: the focus stays nearby
    list.innerHTML = links;
    await vi.waitFor(() => expect(document.activeElement).toBe(list));
  });

  describe('when a message closes', () => {
    let modal: HTMLElement;
    beforeEach(() => {
      openPage('<h1></h1><button></button><input />');
      modal = document.body.appendChild(document.createElement('ion-modal'));
      modal.tabIndex = -1;
      modal.focus();
    });

    it('lets no button be pressed that has just got the focus back, but takes every key in a box', async () => {
      const press = (element: HTMLElement, key = 'Enter') => {
        element.focus();
        return element.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }));
      };
      const [button, box] = document.querySelectorAll<HTMLElement>('button, input');
      expect([press(button), press(button, ' '), press(button, 'Tab')]).toEqual([false, false, true]);
      modal.focus();
      expect(press(box)).toBe(true);
      expect(press(button), 'He has gone there himself.').toBe(true);
      modal.focus();
      press(button);
      await new Promise((resolve) => setTimeout(resolve, 600));
      expect(press(button)).toBe(true);
    });

    it('leaves the focus where the page has led it meanwhile', async () => {
      const [button, box] = document.querySelectorAll<HTMLElement>('button, input');
      const closing = Object.assign(modal as HTMLIonModalElement, { onWillDismiss: async () => ({}) });
      TestBed.inject(PageFocus).restoreFocusAfter(closing, button);
      box.focus();
      await new Promise((resolve) => setTimeout(resolve, 10));
      expect(document.activeElement).toBe(box);
    });
  });

  it('says a name that comes late, and leaves the focus where the person has moved it', async () => {
    const heading = openPage('<h1></h1><button></button>');
    const button = document.querySelector('button')!;
    button.focus();
    expect(heading.getAttribute('aria-live')).toBe('polite');
    heading.textContent = 'Fatwa Request';
    await vi.waitFor(() => expect(document.title).toBe('Fatwa Request – Velmo'));
    expect(document.activeElement).toBe(button);
  });
});
