/*
 * Displays the FAQ content as one accordion group per section, followed by a button that leads to
 * the contact page. Questions are interpolated as plain text, while answers go through the
 * directive for HTML text. Both loops track the content objects themselves, and each language has
 * its own objects, so a change of language builds the sections anew instead of updating them.
 */
import { Component } from '@angular/core';
import { RouterLink, Routes } from '@angular/router';
import { IonAccordion, IonAccordionGroup, IonButton, IonItem, IonLabel, IonRouterLink } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { InformativePageComponent } from '../../common/page/informative-page.component';
import { HtmlTextDirective } from '../../common/page/outside-text.directive';
import { getLocalizedContent } from '../localized-content';
import { FaqContent } from './faq.content';

/** Page with frequently asked questions. */
@Component({
  selector: 'app-faq',
  imports: [
    InformativePageComponent,
    IonAccordion,
    IonAccordionGroup,
    IonButton,
    IonItem,
    IonLabel,
    IonRouterLink,
    HtmlTextDirective,
    RouterLink,
    TranslatePipe,
  ],
  template: `
    <app-informative-page title="header.faqs.title">
      @for (section of pageContent(); track section) {
        <section>
          <h2 class="section-title">{{ section.section }}</h2>
          <ion-accordion-group>
            @for (item of section.children; track item) {
              <ion-accordion>
                <ion-item slot="header">
                  <ion-label>{{ item.Question }}</ion-label>
                </ion-item>
                <div slot="content" class="velmo-prose" [appOutsideText]="item.Answer"></div>
              </ion-accordion>
            }
          </ion-accordion-group>
        </section>
      }
      <ion-button expand="block" routerLink="/contact-us">{{
        'forms.buttons.askAQuestion.label' | translate
      }}</ion-button>
    </app-informative-page>
  `,
  styles: `
    h2 {
      margin-block-start: 0;
    }
    ion-accordion:not(:last-child) {
      margin-block-end: var(--velmo-space-2);
    }
  `,
})
export class FaqPage {
  /**
   * Has to be created in a field initializer or the constructor, because getLocalizedContent calls
   * inject, which fails outside an injection context. Any language value other than 'en',
   * including undefined before the first emission, selects the Arabic content.
   */
  readonly pageContent = getLocalizedContent(FaqContent);
}

/**
 * The empty path adds nothing to the address, so the route that includes this array determines the
 * URL of the page.
 */
export const FaqPageModule: Routes = [{ path: '', component: FaqPage }];
