import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { EMPTY } from 'rxjs';
import { PageAnnouncer } from './page-announcer';

describe('PageAnnouncer', () => {
  const enter = (markup: string) => {
    document.body.innerHTML = `<div class="ion-page">${markup}</div>`;
    document.querySelector('.ion-page')!.dispatchEvent(new Event('ionViewDidEnter'));
    return document.querySelector('h1')!;
  };

  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [{ provide: TranslateService, useValue: { instant: () => 'Velmo', onLangChange: EMPTY } }],
    });
    TestBed.inject(PageAnnouncer).start();
  });

  it('names a page by its heading, which takes the focus', () => {
    const heading = enter('<h1>Mosques</h1>');
    expect(document.activeElement).toBe(heading);
    expect(document.title).toBe('Mosques – Velmo');
    expect(heading.getAttribute('aria-live')).toBeNull();
    expect([heading, enter('<h1 tabindex="0">App Tips</h1>')].map(({ tabIndex }) => tabIndex)).toEqual([-1, 0]);
  });

  it('gives the focus back to what a page draws anew when it is returned to', async () => {
    const links = '<a href="#1">Details</a><a href="#2">Details</a>';
    const heading = enter(`<h1>Mosques</h1><div>${links}</div>`);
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

  it('says a name that comes late, and leaves the focus where the person has moved it', async () => {
    const heading = enter('<h1></h1><button></button>');
    const button = document.querySelector('button')!;
    button.focus();
    expect(heading.getAttribute('aria-live')).toBe('polite');
    heading.textContent = 'Fatwa Request';
    await vi.waitFor(() => expect(document.title).toBe('Fatwa Request – Velmo'));
    expect(document.activeElement).toBe(button);
  });
});
