import { Component, inject, signal } from '@angular/core';
import { RouterLink, Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonRouterLink } from '@ionic/angular/ion-router-link';
import { TranslatePipe } from '@ngx-translate/core';
import { AuthClient, ContactInfo } from '../../api/auth';
import { dateText } from '../../api/core/clock';
import { HeaderWithBackarrowComponent } from '../../common/chrome/header-with-backarrow.component';
import { CommonService } from '../../common/common.service';
import { DataPage } from '../../common/page/data-page';
import { always, Facts, FactsComponent } from '../../common/page/facts.component';
import { LoadedDirective } from '../../common/page/loaded.directive';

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
          @if (account.answer()?.contact; as contact) {
            <app-facts class="velmo-card" [of]="contact" [facts]="ofPerson" />
          }
          @if (account.answer()?.organization && account.answer()?.loggedInUser; as user) {
            <app-facts class="velmo-card" [of]="user" [facts]="ofOrganisationUser" />
          }
          @if (!uaePassLogin()) {
            @if (account.answer()?.contact) {
              <ion-button expand="block" routerLink="/profile/edit-profile">
                {{ 'forms.buttons.edit.label' | translate }}
              </ion-button>
            }
            @if (account.answer()?.organization) {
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

  readonly account = this.loads(() => this.authClient.getAccountOrContactInfo());
  readonly uaePassLogin = signal(false);

  /** The first five stand there without a value too. */
  readonly ofPerson: Facts<ContactInfo> = (person) => {
    const { emailAddress, registrationType } = this.account.answer()!;
    const donor = person.isDonor ? 'dashboard.profile.labels.yes' : 'dashboard.profile.labels.no';
    return [
      ['dashboard.profile.labels.name', always(nameOf(person))],
      ['dashboard.profile.labels.email', always(emailAddress)],
      ['dashboard.profile.labels.mobile', always(person.mobileNumber)],
      ['dashboard.profile.labels.nationality', always(person.nationality?.label)],
      ['dashboard.profile.labels.registrationType', always(registrationType?.label)],
      ['dashboard.profile.labels.gender', person.gender?.label],
      ['dashboard.profile.labels.dateOfBirth', dateText(person.dateOfBirth)],
      ['dashboard.profile.labels.maritalStatus', person.maritalStatus?.label],
      ['dashboard.profile.labels.donor', this.translate.instant(donor)],
      ['dashboard.profile.labels.idNumber', person.idNumber],
      ['dashboard.profile.labels.preferredLanguage', person.preferredLanguage?.label],
    ];
  };

  readonly ofOrganisationUser: Facts<ContactInfo> = (person) => [
    ['dashboard.profile.labels.name', person.firstName && nameOf(person)],
    ['dashboard.profile.labels.email', person.emailAddress],
    ['dashboard.profile.labels.mobile', person.mobileNumber],
    ['dashboard.profile.labels.nationality', person.nationality?.label],
    ['dashboard.profile.labels.dateOfBirth', dateText(person.dateOfBirth)],
    ['dashboard.profile.labels.maritalStatus', person.maritalStatus?.label],
    ['dashboard.profile.labels.gender', person.gender?.label],
    ['dashboard.profile.labels.idNumber', person.idNumber],
  ];

  protected load() {
    this.account.ask();
    this.uaePassLogin.set(!!this.commonService.getLocalStorage('loggedInByUAEPASS'));
  }
}

const nameOf = ({ firstName, lastName }: ContactInfo) => [firstName, lastName].filter(Boolean).join(' ');

export const ProfilePageModule: Routes = [{ path: '', component: ProfilePage }];
