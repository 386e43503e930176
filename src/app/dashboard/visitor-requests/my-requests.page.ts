import { Component, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormGroup, FormGroupDirective } from '@angular/forms';
import { Routes } from '@angular/router';
import { IonButton, IonContent, IonHeader } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { filter, skip, tap } from 'rxjs';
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
import { followTurns } from '../../common/page/turned-pages';
import { isMade, renamed } from '../../forms/choice-lists.service';
import { Definition, mobile, Model, pickList, row } from '../../forms/definition';
import { FormFieldsModule } from '../../forms/form-fields.module';
import { FormService } from '../../forms/form.service';
import { RequestRowComponent } from '../shared/request-row.component';

const PAGE_SIZE = 10;

/** Why a code is not taken. */
const CODE_ERRORS: Record<string, string> = {
  '4': 'forms.notifications.submit.OTPExpired',
  '5': 'forms.notifications.submit.wrongOTPExpired',
};

const errorOf = (found?: SubmittedRequestsPage | null): string | undefined =>
  found?.items?.length ? undefined : CODE_ERRORS[String(found?.errorId)];

/** The number is asked for once the service is chosen. */
const MyRequestsSchema = (): Definition => [
  row([
    pickList('serviceType', 'forms.labels.serviceType', { search: true }),
    mobile('mobileNumber', 'forms.labels.telNo', {
      autocomplete: 'tel',
      hide: (_, { serviceType }) => !isMade(serviceType),
    }),
  ]),
];

/** Shows anybody the requests that were sent with his mobile number, which a one-time code proves to be his. */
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
  private readonly forms = inject(FormService);
  private readonly drawnForm = viewChild(FormGroupDirective);

  readonly form = new FormGroup({});
  readonly fields = MyRequestsSchema();
  readonly model = signal<Model>({});
  readonly hasType = signal(false);
  protected readonly isMade = isMade;
  readonly serviceTypes = this.loads(() =>
    this.client.getSubRequestsOption().pipe(
      tap((types) => {
        this.forms.setDropdownValue(this.fields, 'serviceType', types ?? []);
        this.model.update((model) => ({ ...model, serviceType: renamed(model['serviceType'], types ?? []) }));
      }),
    ),
  );

  /** The code, and the number that it was sent to. */
  private proof = { otp: '', mobileNumber: '' };
  /** A first page without requests leaves those that are shown. */
  readonly services = this.loadsPages((page) =>
    this.lookUp(page).pipe(filter((found) => !this.refuses(found) && (page > 1 || !!found?.items?.length))),
  );

  constructor() {
    super();
    followTurns(this.services, '.velmo-request');
    // whoever comes next is somebody else
    this.whenAbandoned(() => this.resetForm());
    inject(AuthService)
      .user.pipe(
        skip(1),
        filter(() => this.isLeft),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.resetForm());
  }

  protected load() {
    this.serviceTypes.ask();
  }

  searchData() {
    if (this.form.valid) this.press(() => this.search());
  }

  private async search() {
    const { serviceType, mobileNumber } = this.model();
    const sent = await this.commonService.send(
      this.client.createOTP({
        serviceType: serviceType.value,
        mobileNumber,
        RequestEntityName: serviceType.requestEntityName,
      }),
    );
    if (!isCodeSent(sent)) return void this.dialogs.error();
    const otp = await this.dialogs.askForCode();
    if (!otp) return;

    this.proof = { otp, mobileNumber };
    const found = await this.commonService.send(this.lookUp(1));
    const error = errorOf(found);
    if (error || found === undefined) return void this.giveUp(error);
    this.show(found);
    this.announcer.tell(found);
  }

  onPaginationChange(pageIndex: number) {
    this.services.ask(pageIndex);
  }

  resetForm() {
    this.drawnForm()?.resetForm();
    this.model.set({});
    this.hasType.set(false);
    this.show(undefined);
  }

  private show(found: SubmittedRequestsPage | null | undefined) {
    this.services.stop();
    this.services.serve(1);
    this.services.answer.set(found);
  }

  private lookUp(pageIndex: number) {
    const { otp, mobileNumber } = this.proof;
    return this.client.getSubmittedServices({ otp, pageIndex, pageSize: PAGE_SIZE, mobileNumber });
  }

  /** Whether the code is not taken any more. Who has not pressed for another page reads on. */
  private refuses(found: SubmittedRequestsPage | null): boolean {
    const error = errorOf(found);
    if (error && this.services.isPressed) this.giveUp(error);
    return !!error;
  }

  private async giveUp(message?: string) {
    this.services.stop();
    await this.dialogs.error(message);
    this.commonService.openNextPage('/home');
  }
}

export const MyRequestsPageModule: Routes = [{ path: '', component: MyRequestsPage }];
