import { Component, inject, viewChild } from '@angular/core';
import { Routes } from '@angular/router';
import { RequestForQuranClient, RequestForQuranRequestDetail } from '../../../api/request-for-quran';
import { LoadFailureComponent } from '../../../common/page/loaded.directive';
import { onlyOptionSet } from '../../../forms/choice-lists.service';
import { Model } from '../../../forms/definition';
import { RequestDeclaration } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { Copies, isCount, totalOf } from './copies';
import { CopiesComponent } from './copies.component';
import { definition } from './new-request-for-quran.definition';

/** Anybody may ask for printed copies of the Quran, to be given out at home or abroad. */
@Component({
  selector: 'app-new-request-for-quran',
  imports: [CopiesComponent, LoadFailureComponent, RequestFormComponent],
  template: `
    <app-request-form [page]="this">
      @if (copies.length || isLocked()) {
        <app-copies
          [rows]="copies"
          [total]="model()['totalNumber']"
          [locked]="isLocked()"
          (typed)="setCopies($event)"
        />
      } @else {
        <app-load-failure />
      }
    </app-request-form>
  `,
})
export class NewRequestForQuranPage extends RequestPage<RequestForQuranRequestDetail> {
  override readonly request: RequestDeclaration<RequestForQuranRequestDetail> = {
    service: 'NewRequestForQuran',
    entityName: 'qz_requestforquran',
    client: inject(RequestForQuranClient),
    termsAndConditions: { audience: '1', group: '4', card: '5' },
    titles: { new: 'forms.headers.requestForQuran', preview: 'forms.headers.requestForQuran' },
    account: {
      emailOfRequester: 'emailAddress',
      requester: 'person.fullName',
      mobileNumber: 'person.mobileNumber',
      nationality: 'person.nationality',
      gender: 'contact.gender.value',
    },
    definitions: { new: definition },
    lists: { size: onlyOptionSet('qz_quransubentity') },
  };

  private readonly table = viewChild(CopiesComponent);

  constructor() {
    super();
    this.needs('quranSizeList', this.offers);
  }

  protected get copies(): Copies[] {
    return this.model()['quranSizeList'] ?? [];
  }

  protected override firstValues() {
    const sizes = this.choicesOf('size') ?? [];
    return { quranSizeList: sizes.map((size): Copies => ({ size, numberOfCopies: 0 })), totalNumber: 0 };
  }

  protected setCopies(typed: Copies) {
    const quranSizeList = this.copies.map((row) => (row.size === typed.size ? typed : row));
    this.fill({ quranSizeList, totalNumber: totalOf(quranSizeList) });
  }

  protected override firstObjection(): string | undefined {
    const index = this.copies.findIndex((row) => !isCount(row));
    if (index < 0) return undefined;
    this.table()?.leadTo(index);
    return 'forms.validations.quantityShouldNotContainDots';
  }

  protected override objection() {
    if (this.model()['totalNumber']) return undefined;
    this.table()?.leadTo(0);
    return 'forms.notifications.submit.atLeastOneQuranValidation';
  }

  protected override shape(body: Model): Model {
    const quranSizeList = this.copies.map(({ size, numberOfCopies }) => ({ size: size?.value, numberOfCopies }));
    return { ...body, quranSizeList, documents: [] };
  }
}

export const NewRequestForQuranPageModule: Routes = [{ path: '', component: NewRequestForQuranPage }];
