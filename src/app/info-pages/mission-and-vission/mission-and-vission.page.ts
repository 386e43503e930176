/*
 * Renders the blocks of the text about the department as cards, with an optional heading and an
 * optional numbered list. The loops track by index, so a change of language reuses the existing
 * elements at the same positions and replaces their text.
 */
import { Component } from '@angular/core';
import { Routes } from '@angular/router';
import { InformativePageComponent } from '../../common/page/informative-page.component';
import { getLocalizedContent } from '../localized-content';
import { AboutUsContent } from './about-us.content';

/** Page about the department, its mission and its tasks. */
@Component({
  selector: 'app-mission-and-vission',
  imports: [InformativePageComponent],
  template: `
    <app-informative-page title="header.missionAndVission.title" [textOnly]="true">
      @for (block of pageContent(); track $index) {
        <section class="velmo-card velmo-prose">
          @if (block.title) {
            <h2>{{ block.title }}</h2>
          }
          @for (text of block.descriptions; track $index) {
            <p>{{ text }}</p>
          }
          @if (block.list) {
            <ol>
              @for (item of block.list; track $index) {
                <li>{{ item }}</li>
              }
            </ol>
          }
        </section>
      }
    </app-informative-page>
  `,
})
export class MissionAndVissionPage {
  /**
   * A signal, which the template therefore calls as a function. Reading it there makes the cards
   * follow the language without any further code in this class.
   */
  readonly pageContent = getLocalizedContent(AboutUsContent);
}

export const MissionAndVissionPageModule: Routes = [{ path: '', component: MissionAndVissionPage }];
