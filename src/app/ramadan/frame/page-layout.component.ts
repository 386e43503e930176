import { Component, input, ViewEncapsulation } from '@angular/core';
import { HeaderComponent } from './header.component';
import { PatternComponent } from './pattern.component';
import { injectTone } from './tone';

/** Background of the Ramadan pages: a pattern, and a colour that depends on the URL. */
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
  // Without encapsulation, the styles also apply to cards in the content, which belong to other components.
  encapsulation: ViewEncapsulation.None,
  host: { class: 'velmo-ramadan', '[style.--tone]': 'tone' },
})
export class PageLayoutComponent {
  /** Whether to show a header with a background image. The other inputs are only used for this header. */
  readonly headerWithBackImage = input(false);
  readonly title = input('');
  readonly isScrolled = input(false);
  readonly backgroundImage = input<string>();

  protected readonly tone = injectTone();
}
