/*
 * Shows the data of the loaded account in cards, with buttons to edit it and to ask for its
 * deletion. `loadPageData()` starts the API call and reads from local storage whether the identity
 * provider was used for the sign-in, and the template reads both results as signals. The two
 * `Facts` functions turn a person into rows of translation key and value, which `app-facts`
 * displays. After a sign-in with the identity provider the edit buttons are missing, while the
 * button for the deletion stays.
 */
import { Component, inject, signal } from '@angular/core';
import { RouterLink, Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonRouterLink } from '@ionic/angular/ion-router-link';
import { TranslatePipe } from '@ngx-translate/core';
import { AuthClient, ContactInfo } from '../../api/auth';
import { formatUaeDate } from '../../api/core/uae-time';
import { SIGNED_IN_WITH_IDENTITY_KEY } from '../../common/auth/identity-provider-session';
import { HeaderWithBackarrowComponent } from '../../common/chrome/header-with-backarrow.component';
import { CommonService } from '../../common/common.service';
import { DataPage } from '../../common/page/data-page';
import { Facts, FactsComponent, toTextOrSpace } from '../../common/page/facts.component';
import { LoadedDirective } from '../../common/page/loaded.directive';

/**
 * In the template, `as user` holds the last operand of its condition, so the second card describes
 * `loggedInUser`, not the organisation. The two edit buttons share a label, but lead to different
 * routes for a contact and an organisation.
 */
@Component({
  selector: 'app-profile',
  imports: [
    FactsComponent,
    HeaderWithBackarrowComponent,
    IonButton,
    IonContent,
    IonHeader,
    IonRouterLink,
    LoadedDirective,
    RouterLink,
    TranslatePipe,
  ],
  template: `
    <ion-header>
      <app-header-with-backarrow [title]="'forms.headers.profile' | translate" />
    </ion-header>
    <ion-content>
      <div class="velmo-page">
        <ng-container *appLoaded="account">
          @if (account.value()?.contact; as contact) {
            <app-facts class="velmo-card" [record]="contact" [facts]="contactFacts" />
          }
          @if (account.value()?.organization && account.value()?.loggedInUser; as user) {
            <app-facts class="velmo-card" [record]="user" [facts]="organisationUserFacts" />
          }
          @if (!uaePassLogin()) {
            @if (account.value()?.contact) {
              <ion-button expand="block" routerLink="/profile/edit-profile">
                {{ 'forms.buttons.edit.label' | translate }}
              </ion-button>
            }
            @if (account.value()?.organization) {
              <ion-button expand="block" routerLink="/profile/edit-profile/update-profile">
                {{ 'forms.buttons.edit.label' | translate }}
              </ion-button>
            }
          }
          <ion-button
            fill="clear"
            expand="block"
            routerLink="/case-management"
            [queryParams]="{ typeOfRequest: 'deleteAccount' }"
          >
            {{ 'forms.buttons.deleteAccount.label' | translate }}
          </ion-button>
        </ng-container>
      </div>
    </ion-content>
  `,
  styles: `
    app-facts {
      margin-block-end: var(--velmo-space-5);
    }
  `,
})
export class ProfilePage extends DataPage {
  private readonly authClient = inject(AuthClient);
  private readonly commonService = inject(CommonService);

  readonly account = this.createLoader(() => this.authClient.getAccountOrContactInfo());
  /**
   * Is set in the same run that starts the account request, so the edit buttons do not depend on a
   * second request.
   */
  readonly uaePassLogin = signal(false);

  /** Returns labels and values that describe an individual. The first five rows are visible even without a value. */
  readonly contactFacts: Facts<ContactInfo> = (person) => {
    // The assertion holds because the template uses this function only while `account.value()` has
    // a contact. The e-mail address and the registration type come from the account, not from the
    // contact.
    const { emailAddress, registrationType } = this.account.value()!;
    // A missing `isDonor` counts as "no". This is only a key, so the row below has to translate
    // it, whereas the other rows pass text that is ready for display.
    const donor = person.isDonor ? 'dashboard.profile.labels.yes' : 'dashboard.profile.labels.no';
    return [
      ['dashboard.profile.labels.name', toTextOrSpace(getFullName(person))],
      ['dashboard.profile.labels.email', toTextOrSpace(emailAddress)],
      ['dashboard.profile.labels.mobile', toTextOrSpace(person.mobileNumber)],
      ['dashboard.profile.labels.nationality', toTextOrSpace(person.nationality?.label)],
      ['dashboard.profile.labels.registrationType', toTextOrSpace(registrationType?.label)],
      ['dashboard.profile.labels.gender', person.gender?.label],
      ['dashboard.profile.labels.dateOfBirth', formatUaeDate(person.dateOfBirth)],
      ['dashboard.profile.labels.maritalStatus', person.maritalStatus?.label],
      ['dashboard.profile.labels.donor', this.translate.instant(donor)],
      ['dashboard.profile.labels.idNumber', person.idNumber],
      ['dashboard.profile.labels.preferredLanguage', person.preferredLanguage?.label],
    ];
  };

  /**
   * Has no placeholder for missing values, unlike the first rows of `contactFacts`. The name
   * depends on the first name: a person with only a last name gets no name here. The e-mail
   * address is that of the user, not of the account.
   */
  readonly organisationUserFacts: Facts<ContactInfo> = (person) => [
    ['dashboard.profile.labels.name', person.firstName && getFullName(person)],
    ['dashboard.profile.labels.email', person.emailAddress],
    ['dashboard.profile.labels.mobile', person.mobileNumber],
    ['dashboard.profile.labels.nationality', person.nationality?.label],
    ['dashboard.profile.labels.dateOfBirth', formatUaeDate(person.dateOfBirth)],
    ['dashboard.profile.labels.maritalStatus', person.maritalStatus?.label],
    ['dashboard.profile.labels.gender', person.gender?.label],
    ['dashboard.profile.labels.idNumber', person.idNumber],
  ];

  protected loadPageData() {
    this.account.load();
    // A missing or empty value gives false, and any non-empty string gives true.
    this.uaePassLogin.set(!!this.commonService.getLocalStorage(SIGNED_IN_WITH_IDENTITY_KEY));
  }
}

/**
 * Drops missing and empty parts, so that no stray space remains: "Hassan" without a last name
 * gives "Hassan", and two missing names give an empty string.
 */
const getFullName = ({ firstName, lastName }: ContactInfo) => [firstName, lastName].filter(Boolean).join(' ');

export const ProfilePageModule: Routes = [{ path: '', component: ProfilePage }];
