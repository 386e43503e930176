import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { EMPTY } from 'rxjs';
import { PageFocus } from './page-focus';

describe('PageFocus', () => {
  const enterView = (view: Element) => view.dispatchEvent(new Event('ionViewDidEnter'));
  const openPage = (markup: string): HTMLElement => {
    const page = Object.assign(document.createElement('div'), { className: 'ion-page', innerHTML: markup });
    document.body.replaceChildren(page);
    enterView(page);
    return page;
  };
  const leaveAndReturn = (page: Element) => {
    // Browsers remove the focus from hidden elements.
    (document.activeElement as HTMLElement).blur();
    enterView(page);
  };

  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [{ provide: TranslateService, useValue: { instant: () => 'Velmo', onLangChange: EMPTY } }],
    });
    TestBed.inject(PageFocus).startManagingFocus();
  });

  it('focuses the heading of a new page, and adds its text to the document title', () => {
    const page = openPage('<h1>Mosques</h1>');
    expect(document.activeElement).toBe(page.querySelector('h1'));
    expect(document.title).toBe('Mosques – Velmo');
  });

  it('focuses the control that the user has clicked last when they return to a page, unless it no longer exists', () => {
    const page = openPage('<h1>Mosques</h1><button>Filter</button><button><b>Details</b></button>');
    // iOS does not focus a tapped button.
    page.querySelector('b')!.click();
    leaveAndReturn(page);
    expect(document.activeElement).toBe(page.querySelectorAll('button')[1]);
    page.querySelectorAll('button')[1].remove();
    leaveAndReturn(page);
    expect(document.activeElement).toBe(page.querySelector('h1'));
  });

  it('returns the focus after a modal or the menu has closed, unless another element has it', () => {
    const page = openPage('<h1>Mosques</h1><button>Region</button><input />');
    const [heading, button, input] = page.querySelectorAll<HTMLElement>('h1, button, input');
    button.click();
    heading.blur();
    document.dispatchEvent(new Event('ionModalDidDismiss'));
    expect(document.activeElement).toBe(button);
    input.focus();
    document.dispatchEvent(new Event('ionDidClose'));
    expect(document.activeElement).toBe(input);
  });

  it('focuses the heading of a modal, but not of a message dialog', () => {
    openPage('<h1>Mosques</h1>');
    for (const cssClass of ['', 'velmo-dialog']) {
      const modal = document.body.appendChild(document.createElement('ion-modal'));
      modal.className = cssClass;
      modal.innerHTML = '<div><h1>Region</h1></div>';
      enterView(modal.firstElementChild!);
      expect(document.activeElement === modal.querySelector('h1')).toBe(!cssClass);
    }
  });
});
