/*
 * Shows the members that the parent's loader provides, with buttons that depend on the signed-in
 * user and on the role of each member. The component does not load the list itself. After a
 * confirmed and successful deletion, it removes the member from the value of the parent's loader,
 * so the list changes without another request. Adding and editing happen on another page, which
 * gets the member's id in its URL.
 */
import { Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import { IonButton, IonIcon, IonRouterLink } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { AuthClient, ContactInfo } from '../../../api/auth';
import { AuthService } from '../../../common/auth/auth.service';
import { CommonService } from '../../../common/common.service';
import { DialogService } from '../../../common/dialog/dialog.service';
import { DataLoader } from '../../../common/page/data-page';
import { LoadedDirective } from '../../../common/page/loaded.directive';
import { getFullName } from '../../../eservices/request-form/applicant';
import { isAdministratorAccount } from '../../shared/account';

/**
 * Role for which the list shows the app's own translated text. Members with other roles show the
 * label that comes with their data.
 */
const MEMBER = '4';
/** Role of the organisation's administrator. The list has no buttons to edit or remove this member. */
const ADMINISTRATOR = '5';

/** List of an organisation's members. Administrators can add, edit and remove members. */
@Component({
  selector: 'app-contacts-view',
  imports: [IonButton, IonIcon, IonRouterLink, LoadedDirective, RouterLink, TranslatePipe],
  template: `
    <div class="velmo-heading-row">
      <h2 class="velmo-heading">{{ 'dashboard.contacts.label' | translate }}</h2>
      @if (isAdministrator()) {
        <ion-button
          fill="clear"
          routerLink="/add-new-contact"
          [attr.aria-label]="'dashboard.contacts.buttons.add.title' | translate"
        >
          <ion-icon slot="icon-only" name="add-circle-outline" aria-hidden="true" />
        </ion-button>
      }
    </div>
    <div *appLoaded="contactArray(); skeleton: 'contact'" class="velmo-card">
      @for (contact of contactArray().value(); track contact.id) {
        <div class="velmo-card-row">
          <ion-icon class="picture" name="person-circle-outline" aria-hidden="true" />
          <span class="velmo-grow">
            <span class="velmo-card-title">
              <bdi>{{ getFullName(contact) }}</bdi>
            </span>
            <span class="velmo-muted">
              {{ hasRole(contact, MEMBER) ? ('forms.labels.member' | translate) : contact.contactRole?.label }}
            </span>
          </span>
          @if (isAdministrator() && !hasRole(contact, ADMINISTRATOR)) {
            <ion-button
              fill="clear"
              [routerLink]="['/add-new-contact', contact.id]"
              [attr.aria-label]="('dashboard.contacts.buttons.edit.title' | translate) + ': ' + getFullName(contact)"
            >
              <ion-icon slot="icon-only" name="create-outline" aria-hidden="true" />
            </ion-button>
            <ion-button
              fill="clear"
              color="danger"
              [attr.aria-label]="('dashboard.contacts.buttons.delete.title' | translate) + ': ' + getFullName(contact)"
              (click)="removeContact(contact)"
            >
              <ion-icon slot="icon-only" name="trash-outline" aria-hidden="true" />
            </ion-button>
          }
        </div>
      } @empty {
        <p class="velmo-empty">{{ 'not-found.no-items' | translate }}</p>
      }
    </div>
  `,
  styles: `
    .velmo-card-row + .velmo-card-row {
      border-block-start: 1px solid var(--velmo-line);
    }
    .picture {
      flex: none;
      color: var(--velmo-muted);
      font-size: 44px;
    }
    /* The padding of the buttons is enough space between them. */
    .velmo-card-row > ion-button {
      margin-inline-start: calc(-1 * var(--velmo-space-3));
    }
  `,
})
export class ContactsViewComponent {
  private readonly client = inject(AuthClient);
  private readonly commonService = inject(CommonService);
  private readonly dialogs = inject(DialogService);
  /**
   * Undefined until the service emits a contact, unless it emits at once on subscription.
   */
  private readonly contactInfo = toSignal(inject(AuthService).contact);

  /**
   * The loader and not just its value, because `appLoaded` needs the loading state and
   * `removeContact` writes to the value.
   */
  readonly contactArray = input.required<DataLoader<ContactInfo[] | null>>();
  /**
   * False while the contact is missing, so the buttons stay hidden until the account is known. An
   * administrator account without an organisation does not get them either.
   */
  readonly isAdministrator = computed(
    () => !!this.contactInfo()?.organization && isAdministratorAccount(this.contactInfo()),
  );

  /**
   * A template can read only members of its class, so the constants and the imported function are
   * also fields.
   */
  readonly MEMBER = MEMBER;
  readonly ADMINISTRATOR = ADMINISTRATOR;
  readonly getFullName = getFullName;

  hasRole(contact: ContactInfo, role: string) {
    // Compares as text, so the role value 5 and the value '5' both match `ADMINISTRATOR`. A
    // contact without a role becomes 'undefined', which matches neither constant.
    return String(contact.contactRole?.value) === role;
  }

  /** Removes a member from the organization after the user has confirmed it. */
  async removeContact(member: ContactInfo) {
    const result = await this.dialogs.showMessage(
      'forms.notifications.submit.cancelConfirmationMessageTitle',
      'forms.notifications.submit.removeContactMessage',
      { confirm: true, subject: getFullName(member) },
    );
    // Any other result, such as closing the dialog without confirming, leaves the member in place.
    if (result !== 'onConfirm') return;
    const isDeleted = await this.commonService.send(this.client.deleteOrganizationContactByContactId(member.id));
    // The list changes only after the deletion has succeeded. Otherwise, it would hide a member
    // who still exists.
    if (!isDeleted) {
      await this.dialogs.showError();
      return;
    }
    // `filter` creates a new array, which the signal needs to notice the change. Removing b from
    // the ids a, b and c leaves a and c. If there is no list, `?.` skips the filtering.
    this.contactArray().value.update((members) => members?.filter(({ id }) => id !== member.id));
  }
}
