import { Component, inject, signal, viewChild } from '@angular/core';
import { FormGroup, FormGroupDirective } from '@angular/forms';
import { Routes } from '@angular/router';
import { IonButton, IonContent, IonHeader } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { tap } from 'rxjs';
import { AnonymousRequestClient } from '../../api/anonymous-request';
import { isCodeSent } from '../../api/shared';
import { FormTitleComponent } from '../../common/chrome/form-title.component';
import { HeaderWithBackarrowComponent } from '../../common/chrome/header-with-backarrow.component';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { DataPage, withRequestedPage } from '../../common/page/data-page';
import { LoadedDirective } from '../../common/page/loaded.directive';
import { PagerComponent } from '../../common/page/pager.component';
import { hasValue } from '../../forms/option-lists.service';
import { dropdown, FormDefinition, mobile, Model, row } from '../../forms/form-definition';
import { FormFieldsModule } from '../../forms/form-fields.module';
import { FormService } from '../../forms/form.service';
import { RequestRowComponent } from '../shared/request-row.component';

/** Translation key of the error message for each error ID of a rejected one-time code. */
const CODE_ERRORS: Record<string, string> = {
  '4': 'forms.notifications.submit.OTPExpired',
  '5': 'forms.notifications.submit.wrongOTPExpired',
};

/** Fields of the search form. The field for the phone number is hidden until the user has selected a service. */
const MyRequestsSchema = (): FormDefinition => [
  row([
    dropdown('serviceType', 'forms.labels.serviceType', { search: true }),
    mobile('mobileNumber', 'forms.labels.telNo', {
      autocomplete: 'tel',
      hide: (_, { serviceType }) => !hasValue(serviceType),
    }),
  ]),
];

/**
 * Page on which visitors find the requests that they have submitted. They enter their phone number and confirm it with
 * a one-time code.
 */
@Component({
  selector: 'app-my-requests',
  imports: [
    FormFieldsModule,
    FormTitleComponent,
    HeaderWithBackarrowComponent,
    IonButton,
    IonContent,
    IonHeader,
    LoadedDirective,
    PagerComponent,
    RequestRowComponent,
    TranslatePipe,
  ],
  templateUrl: './my-requests.page.html',
})
export class MyRequestsPage extends DataPage {
  private readonly client = inject(AnonymousRequestClient);
  private readonly commonService = inject(CommonService);
  private readonly dialogs = inject(DialogService);
  private readonly formService = inject(FormService);
  private readonly formDirective = viewChild(FormGroupDirective);

  readonly form = new FormGroup({});
  readonly fields = MyRequestsSchema();
  readonly model = signal<Model>({});
  readonly hasType = signal(false);
  protected readonly hasValue = hasValue;
  readonly serviceTypes = this.createLoader(() =>
    this.client
      .getSubRequestsOption()
      .pipe(tap((types) => this.formService.setDropdownValue(this.fields, 'serviceType', types ?? []))),
  );
  /** Requests that were submitted with a phone number. The one-time code proves that the number is the visitor's. */
  readonly services = this.createPagedLoader((pageIndex, pageSize, mobileNumber: string, otp: string) =>
    this.client.getSubmittedServices({ otp, pageIndex, pageSize, mobileNumber }).pipe(
      withRequestedPage({ pageIndex, pageSize }),
      tap((response) => {
        const hasRequests = !!response?.items?.length;
        const codeError = CODE_ERRORS[String(response?.errorId)];
        // The error ID only explains why there are no requests.
        if (codeError && !hasRequests) this.showCodeErrorAndOpenHomePage(codeError);
      }),
    ),
  );

  constructor() {
    super();
    // Clears the page after inactivity, because the next user may be a different person.
    this.runAfterInactivity(() => this.resetForm());
  }

  protected loadPageData() {
    this.serviceTypes.load();
  }

  /** Keeps visible requests, because the one-time code may have expired meanwhile, and the visitor still reads them. */
  protected override refreshPageData() {
    this.reloadFailedData();
  }

  override ionViewWillLeave() {
    super.ionViewWillLeave();
    this.resetForm();
  }

  resetForm() {
    this.formDirective()?.resetForm();
    this.model.set({});
    this.hasType.set(false);
    this.services.clear();
  }

  /** Shows the visitor's requests after they have entered the one-time code that the app sends to their phone. */
  async searchData() {
    if (this.form.invalid) return;
    // `services` contains the visible requests, which can belong to another phone number.
    this.services.clear();
    const { mobileNumber } = this.model();
    const isSent = await this.sendOneTimeCode();
    if (!isSent) {
      await this.dialogs.showError();
      return;
    }
    const otp = await this.dialogs.askForOneTimeCode();
    if (otp) await this.services.load(1, mobileNumber, otp);
  }

  /** Sends a one-time code to the entered phone number. */
  private async sendOneTimeCode(): Promise<boolean> {
    const { serviceType, mobileNumber } = this.model();
    const request = { serviceType: serviceType.value, mobileNumber, RequestEntityName: serviceType.requestEntityName };
    return isCodeSent(await this.commonService.send(this.client.createOTP(request)));
  }

  onPaginationChange(pageIndex: number) {
    const [, mobileNumber, otp] = this.services.args()!;
    this.services.load(pageIndex, mobileNumber, otp);
  }

  private async showCodeErrorAndOpenHomePage(codeError: string) {
    this.services.clear();
    await this.dialogs.showError(codeError);
    this.commonService.openNextPage('/home');
  }
}

export const MyRequestsPageModule: Routes = [{ path: '', component: MyRequestsPage }];
