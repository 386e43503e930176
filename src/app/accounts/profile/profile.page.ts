import { Component, computed, inject, signal } from '@angular/core';
import { RouterLink, Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonRouterLink } from '@ionic/angular/ion-router-link';
import { TranslatePipe } from '@ngx-translate/core';
import { AuthClient, ContactInfo } from '../../api/auth';
import { HeaderWithBackarrowComponent } from '../../common/chrome/header-with-backarrow.component';
import { CommonService } from '../../common/common.service';
import { DataPage } from '../../common/page/data-page';
import { dayOf } from '../../common/page/facts.component';
import { LoadedDirective } from '../../common/page/loaded.directive';

type Row = [label: string, value?: string];

@Component({
  selector: 'app-profile',
  imports: [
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
          @for (rows of sections(); track $index) {
            @if (rows) {
              <dl class="velmo-card">
                @for (row of rows; track row[0]) {
                  <div>
                    <dt>{{ row[0] | translate }}</dt>
                    <dd>
                      <bdi>{{ row[1] }}</bdi>
                    </dd>
                  </div>
                }
              </dl>
            }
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
    dl {
      margin-block: 0 var(--velmo-space-5);
    }
    dl > div {
      padding: var(--velmo-space-3) var(--velmo-space-4);
    }
    dl > div + div {
      border-block-start: 1px solid var(--velmo-line);
    }
    dt {
      font-weight: var(--velmo-bold);
    }
    dd {
      margin: 0;
      overflow-wrap: anywhere;
    }
  `,
})
export class ProfilePage extends DataPage {
  private readonly authClient = inject(AuthClient);
  private readonly commonService = inject(CommonService);

  readonly account = this.loads(() => this.authClient.getAccountOrContactInfo());
  readonly uaePassLogin = signal(false);
  readonly sections = computed(() => {
    const { contact, organization, loggedInUser } = this.account.answer() ?? {};
    return [contact && this.individual(contact), organization && loggedInUser && this.organisationUser(loggedInUser)];
  });

  protected load() {
    this.account.ask();
    this.uaePassLogin.set(!!this.commonService.getLocalStorage('loggedInByUAEPASS'));
  }

  private individual(person: ContactInfo): Row[] {
    const { emailAddress, registrationType } = this.account.answer()!;
    const donor = person.isDonor ? 'dashboard.profile.labels.yes' : 'dashboard.profile.labels.no';
    const rows: Row[] = [
      ['dashboard.profile.labels.name', nameOf(person)],
      ['dashboard.profile.labels.email', emailAddress],
      ['dashboard.profile.labels.mobile', person.mobileNumber],
      ['dashboard.profile.labels.nationality', person.nationality?.label],
      ['dashboard.profile.labels.registrationType', registrationType?.label],
      ['dashboard.profile.labels.gender', person.gender?.label],
      ['dashboard.profile.labels.dateOfBirth', dayOf(person.dateOfBirth)],
      ['dashboard.profile.labels.maritalStatus', person.maritalStatus?.label],
      ['dashboard.profile.labels.donor', this.translate.instant(donor)],
      ['dashboard.profile.labels.idNumber', person.idNumber],
      ['dashboard.profile.labels.preferredLanguage', person.preferredLanguage?.label],
    ];
    // the first five stand there without a value too
    return rows.filter(([, value], place) => value || place < 5);
  }

  private organisationUser(person: ContactInfo): Row[] {
    const rows: Row[] = [
      ['dashboard.profile.labels.name', person.firstName && nameOf(person)],
      ['dashboard.profile.labels.email', person.emailAddress],
      ['dashboard.profile.labels.mobile', person.mobileNumber],
      ['dashboard.profile.labels.nationality', person.nationality?.label],
      ['dashboard.profile.labels.dateOfBirth', dayOf(person.dateOfBirth)],
      ['dashboard.profile.labels.maritalStatus', person.maritalStatus?.label],
      ['dashboard.profile.labels.gender', person.gender?.label],
      ['dashboard.profile.labels.idNumber', person.idNumber],
    ];
    return rows.filter(([, value]) => value);
  }
}

const nameOf = ({ firstName, lastName }: ContactInfo) => [firstName, lastName].filter(Boolean).join(' ');

export const ProfilePageModule: Routes = [{ path: '', component: ProfilePage }];
