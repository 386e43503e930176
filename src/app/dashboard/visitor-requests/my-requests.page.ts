import { Component, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormGroup, FormGroupDirective } from '@angular/forms';
import { Routes } from '@angular/router';
import { IonButton, IonContent, IonHeader } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { defer, filter, skip, tap } from 'rxjs';
import { AnonymousRequestClient } from '../../api/anonymous-request';
import { isCodeSent, SubmittedRequestsPage } from '../../api/shared';
import { AuthService } from '../../common/auth/auth.service';
import { FormTitleComponent } from '../../common/chrome/form-title.component';
import { HeaderWithBackarrowComponent } from '../../common/chrome/header-with-backarrow.component';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { DataPage } from '../../common/page/data-page';
import { LoadedDirective } from '../../common/page/loaded.directive';
import { PagerComponent } from '../../common/page/pager.component';
import { createScrollToFirstEntry } from '../../common/page/scroll-to-first-entry';
import { hasValue, withCurrentLabels } from '../../forms/option-lists.service';
import { dropdown, FormDefinition, mobile, Model, row } from '../../forms/form-definition';
import { FormFieldsModule } from '../../forms/form-fields.module';
import { FormService } from '../../forms/form.service';
import { RequestRowComponent } from '../shared/request-row.component';

/** Maps the error ID of a rejected one-time code to the translation key of its error message. */
const CODE_ERRORS: Record<string, string> = {
  '4': 'forms.notifications.submit.OTPExpired',
  '5': 'forms.notifications.submit.wrongOTPExpired',
};

function getCodeError(result?: Partial<SubmittedRequestsPage> | null): string | undefined {
  const hasRequests = !!result?.items?.length;
  return hasRequests ? undefined : CODE_ERRORS[String(result?.errorId)];
}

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
    this.client.getSubRequestsOption().pipe(
      tap((types) => {
        this.formService.setDropdownValue(this.fields, 'serviceType', types ?? []);
        this.model.update((model) => ({ ...model, serviceType: withCurrentLabels(model['serviceType'], types ?? []) }));
      }),
    ),
  );

  /** Requests that the visitor has submitted. */
  readonly services = this.createPagedLoader((pageIndex, pageSize, otp: string, mobileNumber: string) =>
    this.client.getSubmittedServices({ otp, pageIndex, pageSize, mobileNumber }),
  );
  private readonly scrollToFirstRequest = createScrollToFirstEntry('.velmo-request');

  constructor() {
    super();
    // Clears the form after inactivity, because the next user may be a different person.
    this.runAfterInactivity(() => this.resetForm());
    inject(AuthService)
      .user.pipe(
        skip(1),
        filter(() => this.isHidden),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.resetForm());
  }

  protected loadPageData() {
    this.serviceTypes.load();
  }

  /** Reloads no requests, because the one-time code can have expired. */
  protected override refreshPageData() {
    this.serviceTypes.reload();
  }

  async searchData() {
    if (!this.form.valid) return;
    this.services.clear();
    const { serviceType, mobileNumber } = this.model();
    const codeRequest = {
      serviceType: serviceType.value,
      mobileNumber,
      RequestEntityName: serviceType.requestEntityName,
    };
    const codeResponse = await this.commonService.send(this.client.createOTP(codeRequest));
    if (!isCodeSent(codeResponse)) {
      this.dialogs.showError();
      return;
    }
    const otp = await this.dialogs.askForOneTimeCode();
    if (!otp) return;

    await this.commonService.send(defer(() => this.services.load(1, otp, mobileNumber)));
    const result = this.services.value();
    const hasFailed = result === undefined;
    if (hasFailed || getCodeError(result)) await this.showErrorAndOpenHomePage(getCodeError(result));
  }

  async onPaginationChange(pageIndex: number) {
    const [, otp = '', mobileNumber = ''] = this.services.args() ?? [];
    await this.services.load(pageIndex, otp, mobileNumber);
    const codeError = getCodeError(this.services.value());
    if (codeError) await this.showErrorAndOpenHomePage(codeError);
    else this.scrollToFirstRequest();
  }

  resetForm() {
    this.formDirective()?.resetForm();
    this.model.set({});
    this.hasType.set(false);
    this.services.clear();
  }

  private async showErrorAndOpenHomePage(messageKey?: string) {
    this.services.clear();
    await this.dialogs.showError(messageKey);
    this.commonService.openNextPage('/home');
  }
}

export const MyRequestsPageModule: Routes = [{ path: '', component: MyRequestsPage }];
