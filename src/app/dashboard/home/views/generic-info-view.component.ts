import { Component, computed, inject, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonButton, IonIcon, IonRouterLink } from '@ionic/angular';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { AccountOrContactInfo, OrganizationInfo } from '../../../api/auth';
import { dateText } from '../../../api/core/clock';
import { always, Fact, Facts, FactsComponent } from '../../../common/page/facts.component';
import { fullName } from '../../../eservices/request-form/applicant';
import { isAdministrated } from '../../shared/account';

/** What the department knows about the account: the organisation, the person, or both. */
@Component({
  selector: 'app-generic-info-view',
  imports: [FactsComponent, IonButton, IonIcon, IonRouterLink, RouterLink, TranslatePipe],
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
    @if (contactInfo(); as account) {
      @if (account.organization; as organization) {
        <app-facts class="velmo-card" [of]="organization" [facts]="ofOrganization" />
      }
      @if (account.contact) {
        <app-facts class="velmo-card" [of]="account" [facts]="ofPerson" />
      }
    }
  `,
})
export class GenericInfoViewComponent {
  private readonly translate = inject(TranslateService);

  readonly contactInfo = input<AccountOrContactInfo | null>();
  readonly mayEdit = computed(() => isAdministrated(this.contactInfo()));

  readonly ofOrganization: Facts<OrganizationInfo> = (organization) =>
    captioned({
      company: always(organization.otherOrganization || organization.organizationType?.label),
      companyName: always(organization.name),
      administratorMobileNumber: always(organization.administratorMobileNumber),
      authorMobileNumber: always(organization.authorMobileNumber),
      administratorName: always(organization.administratorName),
      authorName: always(organization.authorName),
      region: always(organization.addressInUae),
    });

  readonly ofPerson: Facts<AccountOrContactInfo> = ({ contact, emailAddress, registrationType }) =>
    captioned({
      name: always(fullName(contact!)),
      email: always(emailAddress),
      mobile: always(contact!.mobileNumber),
      nationality: always(contact!.nationality?.label),
      registrationType: always(registrationType?.label),
      gender: contact!.gender?.label,
      dateOfBirth: dateText(contact!.dateOfBirth),
      maritalStatus: contact!.maritalStatus?.label,
      idNumber: contact!.idNumber,
      preferredLanguage: contact!.preferredLanguage?.label,
      donor: this.translate.instant(`dashboard.profile.labels.${contact!.isDonor ? 'yes' : 'no'}`),
    });
}

const captioned = (values: Record<string, string | undefined>): Fact[] =>
  Object.entries(values).map(([name, value]) => [`dashboard.generalInformation.headers.${name}`, value]);
