/*
 * Turns the account into rows of facts, with one card for the organisation and one for the
 * contact, depending on which of them the account contains. The template passes a record and a
 * function to `app-facts`, and the function returns pairs of a translation key and a value.
 * Without an account, only the heading and possibly the edit button remain.
 */
import { Component, computed, inject, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonButton, IonIcon, IonRouterLink } from '@ionic/angular';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { AccountOrContactInfo, OrganizationInfo } from '../../../api/auth';
import { formatUaeDate } from '../../../api/core/uae-time';
import { Fact, Facts, FactsComponent, toTextOrSpace } from '../../../common/page/facts.component';
import { getFullName } from '../../../eservices/request-form/applicant';
import { isAdministratorAccount } from '../../shared/account';

/** Details of the signed-in organisation or individual. */
@Component({
  selector: 'app-generic-info-view',
  imports: [FactsComponent, IonButton, IonIcon, IonRouterLink, RouterLink, TranslatePipe],
  template: `
    <div class="velmo-heading-row">
      <h2 class="velmo-heading">{{ 'dashboard.generalInformation.label' | translate }}</h2>
      @if (canEdit()) {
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
        <app-facts class="velmo-card" [record]="organization" [facts]="organizationFacts" />
      }
      @if (account.contact) {
        <app-facts class="velmo-card" [record]="account" [facts]="contactFacts" />
      }
    }
  `,
})
export class GenericInfoViewComponent {
  private readonly translate = inject(TranslateService);

  readonly contactInfo = input<AccountOrContactInfo | null>();
  /**
   * Computed from the input, so the edit button follows the account when it arrives or changes.
   */
  readonly canEdit = computed(() => isAdministratorAccount(this.contactInfo()));

  /**
   * The order of the properties is the order of the facts. For `company`, the text in
   * `otherOrganization` comes first, and the label of the type is used if that text is empty or
   * missing.
   */
  readonly organizationFacts: Facts<OrganizationInfo> = (organization) =>
    toFacts({
      company: toTextOrSpace(organization.otherOrganization || organization.organizationType?.label),
      companyName: toTextOrSpace(organization.name),
      administratorMobileNumber: toTextOrSpace(organization.administratorMobileNumber),
      authorMobileNumber: toTextOrSpace(organization.authorMobileNumber),
      administratorName: toTextOrSpace(organization.administratorName),
      authorName: toTextOrSpace(organization.authorName),
      region: toTextOrSpace(organization.addressInUae),
    });

  readonly contactFacts: Facts<AccountOrContactInfo> = ({ contact, emailAddress, registrationType }) =>
    toFacts({
      name: toTextOrSpace(getFullName(contact!)),
      email: toTextOrSpace(emailAddress),
      mobile: toTextOrSpace(contact!.mobileNumber),
      nationality: toTextOrSpace(contact!.nationality?.label),
      registrationType: toTextOrSpace(registrationType?.label),
      gender: contact!.gender?.label,
      dateOfBirth: formatUaeDate(contact!.dateOfBirth),
      maritalStatus: contact!.maritalStatus?.label,
      idNumber: contact!.idNumber,
      preferredLanguage: contact!.preferredLanguage?.label,
      donor: this.translate.instant(`dashboard.profile.labels.${contact!.isDonor ? 'yes' : 'no'}`),
    });
}

/**
 * Each property name becomes the end of a translation key: `region` gives
 * `dashboard.generalInformation.headers.region`. Renaming a property therefore also needs a new
 * translation key. The class above can use this constant because its functions run only after the
 * whole module has been evaluated.
 */
const toFacts = (values: Record<string, string | undefined>): Fact[] =>
  Object.entries(values).map(([name, value]) => [`dashboard.generalInformation.headers.${name}`, value]);
