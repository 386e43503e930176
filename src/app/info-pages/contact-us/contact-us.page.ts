/*
 * Shows the details of one office at a time and lets the user switch offices with a searchable
 * dropdown. The selected ID is the state that drives this: the callback of the dropdown writes it,
 * and the displayed details and the form model are computed from it and from the content in the
 * current language. A change of language therefore keeps the selection and replaces the texts. Two
 * further methods lead on to the case pages and the social media pages.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { Routes } from '@angular/router';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { OptionItem } from '../../api/shared';
import { AuthService } from '../../common/auth/auth.service';
import { CommonService } from '../../common/common.service';
import { InformativePageComponent } from '../../common/page/informative-page.component';
import { MapComponent } from '../../device/maps/map.component';
import { dropdown, FormDefinition } from '../../forms/form-definition';
import { FormFieldsModule } from '../../forms/form-fields.module';
import { settings } from '../../settings';
import { getLocalizedContent } from '../localized-content';
import { ContactOffice, ContactOfficeDetails, HEAD_OFFICE } from './contact-us.content';

/** Rows with the contact details of an office. `link` is the URL scheme that a tap on the value opens. */
const rows: { key: keyof ContactOffice; label: string; icon: string; link?: string }[] = [
  { key: 'email', label: 'contactUs.email', icon: 'mail-outline', link: 'mailto:' },
  { key: 'telephone', label: 'contactUs.telephone', icon: 'call-outline', link: 'tel:' },
  { key: 'commonMobileNumber', label: 'contactUs.unifiedCallCenterNumber', icon: 'call-outline', link: 'tel:' },
  { key: 'fax', label: 'contactUs.fax', icon: 'print-outline' },
  { key: 'POBox', label: 'contactUs.POBox', icon: 'file-tray-outline' },
  { key: 'workingHours', label: 'contactUs.workingTime', icon: 'time-outline' },
  { key: 'officialCallingTime', label: 'contactUs.callCenterAndEmergency', icon: 'time-outline' },
];

/** Page with a map and the contact details of the department's offices. */
@Component({
  selector: 'app-contact-us',
  imports: [FormFieldsModule, InformativePageComponent, IonButton, IonIcon, MapComponent, TranslatePipe],
  templateUrl: './contact-us.page.html',
  styleUrl: './contact-us.page.css',
})
export class ContactUsPage {
  private readonly auth = inject(AuthService);
  private readonly commonService = inject(CommonService);

  readonly mainBuilding = settings.contact.mainBuilding;
  readonly pageContent = getLocalizedContent(ContactOfficeDetails);
  readonly rows = rows;

  /** ID of the selected office. If it is `undefined`, the page shows the head office. */
  private readonly selectedOffice = signal<unknown>(undefined);
  /**
   * With nothing selected, the lookup uses '0' and finds the head office. After a choice of '3' it
   * finds Al Tilal Office.
   */
  readonly information = computed(() => this.findOffice(this.selectedOffice() ?? HEAD_OFFICE));

  readonly form = new FormGroup({});
  /**
   * There is no fallback to the head office here: the lookup of undefined matches no ID, so the
   * dropdown stays empty while the page shows the head office.
   */
  readonly model = computed(() => ({ office: this.findOffice(this.selectedOffice()) }));
  /**
   * Computed, so that the labels of the options follow the language. The filter drops the head
   * office, which has no label.
   */
  readonly fields = computed<FormDefinition>(() => [
    dropdown('office', 'forms.labels.centers', {
      required: false,
      search: true,
      options: this.pageContent()
        .filter(({ label }) => label)
        .map(({ value, label }) => new OptionItem({ value, label })),
      // A cleared dropdown may pass null. The optional chaining turns that into undefined, which
      // brings back the head office.
      onChange: ({ value }) => this.selectedOffice.set((value as OptionItem | null)?.value),
    }),
  ]);

  readonly isPhone = this.commonService.isPhone();
  /**
   * The const assertion keeps each name as a literal type, so that it fits the parameter of
   * openSocialMediaPage. A new entry also needs an address under the same key in the settings.
   */
  readonly socialMedia = [
    { name: 'facebook', icon: 'logo-facebook' },
    { name: 'instagram', icon: 'logo-instagram' },
    { name: 'twitter', icon: 'logo-x' },
    { name: 'youtube', icon: 'logo-youtube' },
  ] as const;

  /**
   * Ionic can keep a page alive after the user navigates away from it. Without this reset, the
   * previous office would still be selected on return.
   */
  ionViewWillLeave() {
    this.selectedOffice.set(undefined);
  }

  /**
   * The sign-in state is read at the moment of the call, so a user who has signed in since the
   * page was created gets the page for signed-in users.
   */
  openContactUsForm() {
    this.commonService.openNextPage(this.auth.isAuth.value ? '/case-management' : '/global-case-mangment');
  }

  openSocialMediaPage(networkName: keyof typeof settings.socialMedia) {
    const url = settings.socialMedia[networkName];
    if (networkName === 'facebook') this.commonService.openInAppBrowserInSystem(url);
    else this.commonService.openInAppBrowser(url);
  }

  private findOffice(officeId: unknown) {
    return this.pageContent().find(({ value }) => value === officeId);
  }
}

export const ContactUsPageModule: Routes = [{ path: '', component: ContactUsPage }];
