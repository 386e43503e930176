import { Component, input, ViewEncapsulation } from '@angular/core';
import { HeaderComponent } from './header.component';
import { PatternComponent } from './pattern.component';
import { injectTone } from './tone';

/** What the pages of the Ramadan companion stand on: the colour that goes with their address, and the pattern. */
@Component({
  selector: 'app-page-layout',
  imports: [HeaderComponent, PatternComponent],
  template: `
    <app-pattern />
    @if (headerWithBackImage()) {
      @if (backgroundImage(); as photo) {
        <img class="photo" alt="" [src]="photo" />
      }
      <app-header [class.scrolled]="isScrolled()" [title]="title()" [hasHomeIcon]="true" />
    }
    <div class="content"><ng-content /></div>
  `,
  styleUrl: './page-layout.component.css',
  // the cards that the frame holds belong to other components
  encapsulation: ViewEncapsulation.None,
  host: { class: 'velmo-ramadan', '[style.--tone]': 'tone' },
})
export class PageLayoutComponent {
  /** Shows a header of its own over a faint picture; then `title`, `isScrolled` and `backgroundImage` count. */
  readonly headerWithBackImage = input(false);
  readonly title = input('');
  readonly isScrolled = input(false);
  readonly backgroundImage = input<string>();

  protected readonly tone = injectTone();
}
