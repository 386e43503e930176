import { Directive, inject, signal, viewChild } from '@angular/core';
import { firstValueFrom, Observable } from 'rxjs';
import { Model } from '../../forms/definition';
import { FormService } from '../../forms/form.service';
import { CommonService } from '../../shell/common.service';
import { DataPage } from '../../shell/data-page';
import { DialogService } from '../../shell/dialog/dialog.service';
import { AccountFormComponent } from './account-form.component';

/** A page around an account: it shows a form, sends it and tells how that ended. */
@Directive()
export abstract class AccountPage extends DataPage {
  protected readonly forms = inject(FormService);
  protected readonly commonService = inject(CommonService);
  protected readonly dialogs = inject(DialogService);
  private readonly drawnForm = viewChild(AccountFormComponent);

  /** The name of the form's definition. */
  protected abstract readonly formName: string;
  readonly fields = this.loads(() => this.forms.getForm(this.formName));
  readonly model = signal<Model>({});

  protected load() {
    this.fields.ask();
  }

  /** Asks the back office under the loading overlay. A failed call gives `undefined`, an empty answer null. */
  protected async ask<T>(question: Observable<T>): Promise<T | undefined> {
    this.commonService.showLoader = true;
    try {
      return await firstValueFrom(question);
    } catch {
      return undefined;
    } finally {
      this.commonService.showLoader = false;
    }
  }

  /** Tells that it is done. Then the form is empty, and the next page opens. */
  protected async finish(title: string, message: string, next: string) {
    await this.dialogs.message(title, message);
    this.resetForm();
    this.commonService.openNextPage(next);
  }

  navigateBack() {
    this.commonService.goBackPage();
  }

  resetForm() {
    this.drawnForm()?.reset();
    this.model.set({});
  }
}
