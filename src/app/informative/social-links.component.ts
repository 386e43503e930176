import { Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { MemorizationCentersAndIslamicInstitutionsRecord as Center } from '../api/memorization-centers-and-islamic-institutions';
import { toWebUrl } from '../common/web-urls';
import { WebLinkDirective } from '../common/page/site.directive';

/** Links to an organisation's pages on social media. */
@Component({
  selector: 'app-social-links',
  imports: [IonIcon, WebLinkDirective, TranslatePipe],
  template: `
    @for (network of networks; track network.name) {
      @if (toWebUrl(organization()[network.urlProperty]); as url) {
        <a
          [appSite]="url"
          [attr.aria-label]="'footer.' + network.name + '.' + labelKey() | translate"
          [attr.aria-description]="organization().organizationName"
        >
          <ion-icon [name]="network.icon" aria-hidden="true" />
        </a>
      }
    }
  `,
  styles: `
    :host {
      display: flex;
      margin-inline-start: calc(-1 * var(--velmo-space-3));
    }
    a {
      display: grid;
      place-items: center;
      width: var(--velmo-touch);
      height: var(--velmo-touch);
      font-size: 24px;
    }
  `,
})
export class SocialLinksComponent {
  readonly organization = input.required<Center>();
  readonly labelKey = input.required<'label' | 'title'>();

  protected readonly toWebUrl = toWebUrl;
  protected readonly networks = [
    { name: 'facebook', icon: 'logo-facebook', urlProperty: 'facebookUrl' },
    { name: 'twitter', icon: 'logo-x', urlProperty: 'twitterUrl' },
    { name: 'youtube', icon: 'logo-youtube', urlProperty: 'youTubeUrl' },
  ] as const;
}
