/*
 * Fetches the policy from the portal and shows each item as a card, with a heading if the item has
 * a title. The loader connects the parts: loadPageData starts it, the page frame receives it as an
 * input, and the template reads the items from its value.
 */
import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { PortalContentClient } from '../../api/portal-content';
import { DataPage, skipEmptyResponse } from '../../common/page/data-page';
import { InformativePageComponent } from '../../common/page/informative-page.component';
import { HtmlTextDirective } from '../../common/page/outside-text.directive';

/** Page with the privacy and security policy. */
@Component({
  selector: 'app-privacy-security-policy',
  imports: [InformativePageComponent, HtmlTextDirective],
  template: `
    <app-informative-page title="header.privacySecurityPolicy.title" [textOnly]="true" [loader]="pageContent">
      @for (item of pageContent.value(); track item) {
        <section class="velmo-card velmo-prose">
          @if (item.title) {
            <h2>{{ item.title }}</h2>
          }
          <div [appOutsideText]="item.description"></div>
        </section>
      }
    </app-informative-page>
  `,
})
export class PrivacySecurityPolicyPage extends DataPage {
  private readonly client = inject(PortalContentClient);

  readonly pageContent = this.createLoader(() => this.client.getCopyRightsContent().pipe(skipEmptyResponse()));

  protected loadPageData() {
    this.pageContent.load();
  }
}

export const PrivacySecurityPolicyPageModule: Routes = [{ path: '', component: PrivacySecurityPolicyPage }];
