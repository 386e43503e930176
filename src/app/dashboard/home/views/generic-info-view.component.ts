import { Component, computed, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonButton, IonIcon, IonRouterLink } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { createOutline } from 'ionicons/icons';
import { AccountOrContactInfo } from '../../../api/auth';
import { dayOf } from '../../../common/page/facts.component';
import { fullName } from '../../../eservices/request-form/applicant';
import { isAdministrated } from '../../shared/account';

/** What the department knows about the account: the organisation, the person, or both. */
@Component({
  selector: 'app-generic-info-view',
  imports: [IonButton, IonIcon, IonRouterLink, RouterLink, TranslatePipe],
  template: `
    <div class="velmo-heading-row">
      <h2 class="velmo-heading">{{ 'dashboard.generalInformation.label' | translate }}</h2>
      @if (mayEdit()) {
        <ion-button
          fill="clear"
          routerLink="/profile/edit-profile"
          [attr.aria-label]="'dashboard.contacts.buttons.edit.title' | translate"
        >
          <ion-icon slot="icon-only" name="create-outline" aria-hidden="true" />
        </ion-button>
      }
    </div>
    @for (block of [organization(), person()]; track $index) {
      @if (block) {
        <dl class="velmo-card">
          @for (row of block; track row[0]) {
            <div>
              <dt class="velmo-muted">{{ 'dashboard.generalInformation.headers.' + row[0] | translate }}</dt>
              <dd>
                <bdi>{{ row[0] === 'donor' ? (row[1]! | translate) : row[1] }}</bdi>
              </dd>
            </div>
          }
        </dl>
      }
    }
  `,
  styles: `
    dl {
      margin: 0;
    }
    dl div {
      padding: var(--velmo-space-3) var(--velmo-space-4);
    }
    dl div + div {
      border-block-start: 1px solid var(--velmo-line);
    }
    dd {
      margin: 0;
      overflow-wrap: anywhere;
    }
  `,
})
export class GenericInfoViewComponent {
  readonly contactInfo = input<AccountOrContactInfo | null>();
  readonly mayEdit = computed(() => isAdministrated(this.contactInfo()));

  readonly organization = computed((): Row[] | undefined => {
    const organization = this.contactInfo()?.organization;
    return (
      organization && [
        ['company', organization.otherOrganization || organization.organizationType?.label],
        ['companyName', organization.name],
        ['administratorMobileNumber', organization.administratorMobileNumber],
        ['authorMobileNumber', organization.authorMobileNumber],
        ['administratorName', organization.administratorName],
        ['authorName', organization.authorName],
        ['region', organization.addressInUae],
      ]
    );
  });

  readonly person = computed((): Row[] | undefined => {
    const account = this.contactInfo();
    const person = account?.contact;
    if (!person) return undefined;
    const whenSet: Row[] = [
      ['gender', person.gender?.label],
      ['dateOfBirth', dayOf(person.dateOfBirth)],
      ['maritalStatus', person.maritalStatus?.label],
      ['idNumber', person.idNumber],
      ['preferredLanguage', person.preferredLanguage?.label],
    ];
    return [
      ['name', fullName(person)],
      ['email', account.emailAddress],
      ['mobile', person.mobileNumber],
      ['nationality', person.nationality?.label],
      ['registrationType', account.registrationType?.label],
      ...whenSet.filter(([, value]) => value),
      ['donor', `dashboard.profile.labels.${person.isDonor ? 'yes' : 'no'}`],
    ];
  });

  constructor() {
    addIcons({ createOutline });
  }
}

/** The end of the label's key, and the value. */
type Row = [string, string | undefined];
