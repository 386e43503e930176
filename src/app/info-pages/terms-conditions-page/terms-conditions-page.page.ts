import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { PortalContentClient } from '../../api/portal-content';
import { DataPage, skipEmptyResponse } from '../../common/page/data-page';
import { InformativePageComponent } from '../../common/page/informative-page.component';
import { HtmlTextDirective } from '../../common/page/outside-text.directive';

/** Page with the terms and conditions of the app. */
@Component({
  selector: 'app-terms-conditions-page',
  imports: [InformativePageComponent, HtmlTextDirective],
  template: `
    <app-informative-page title="header.termsAndConditions.title" [textOnly]="true" [loader]="pageContent">
      <section class="velmo-card velmo-prose">
        @for (item of pageContent.value(); track item) {
          @if (item.title) {
            <h2>{{ item.title }}</h2>
          }
          <ul>
            @for (text of item.descriptions; track $index) {
              @if (text) {
                <li [appOutsideText]="text"></li>
              }
            }
          </ul>
        }
      </section>
    </app-informative-page>
  `,
  styles: `
    @media (min-width: 768px) {
      ul {
        columns: 2;
      }
    }
  `,
})
export class TermsConditionsPagePage extends DataPage {
  private readonly client = inject(PortalContentClient);

  readonly pageContent = this.createLoader(() => this.client.getPolicyContent().pipe(skipEmptyResponse()));

  protected loadPageData() {
    this.pageContent.load();
  }
}

export const TermsConditionsPagePageModule: Routes = [{ path: '', component: TermsConditionsPagePage }];
