import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { PageAnnouncer } from './page-announcer';

describe('PageAnnouncer', () => {
  const enter = (markup: string) => {
    document.body.innerHTML = `<div class="ion-page">${markup}</div>`;
    document.querySelector('.ion-page')!.dispatchEvent(new Event('ionViewDidEnter'));
    return document.querySelector('h1')!;
  };

  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [{ provide: TranslateService, useValue: { instant: () => 'Velmo' } }],
    });
    TestBed.inject(PageAnnouncer).start();
  });

  it('names a page by its heading, which takes the focus', () => {
    const heading = enter('<h1>Mosques</h1>');
    expect(document.activeElement).toBe(heading);
    expect(document.title).toBe('Mosques – Velmo');
    expect(heading.getAttribute('aria-live')).toBeNull();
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
