/*
 * Combines the request form with a table of copies per size. The form model owns the counts and
 * their total: the table displays them and reports edits, and updateCopyCount writes both back
 * together. Before submission the counts are checked, and then the size objects are reduced to
 * their values for the API.
 */
import { Component, inject, viewChild } from '@angular/core';
import { Routes } from '@angular/router';
import { RequestForQuranClient, RequestForQuranRequestDetail } from '../../../api/request-for-quran';
import { onlyOptionSet } from '../../../forms/option-lists.service';
import { Model } from '../../../forms/form-definition';
import { SubmitError } from '../../../forms/submit-error';
import { RequestConfig } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { CopiesPerSize, getTotalCopies, hasValidCount } from './copies';
import { CopiesTableComponent } from './copies.component';
import { definition } from './new-request-for-quran.definition';

/** Page to request printed copies of the Quran for distribution. Visitors can use it without signing in. */
@Component({
  selector: 'app-new-request-for-quran',
  imports: [CopiesTableComponent, RequestFormComponent],
  template: `
    <app-request-form [page]="this">
      <app-copies
        [rows]="copiesPerSize"
        [total]="model()['totalNumber']"
        [disabled]="isReadOnly()"
        (copiesChange)="updateCopyCount($event)"
      />
    </app-request-form>
  `,
})
export class NewRequestForQuranPage extends RequestPage<RequestForQuranRequestDetail> {
  /**
   * The size list under extraOptionLists belongs to no form field. It supplies the rows of the
   * table through getOptions.
   */
  override readonly config: RequestConfig<RequestForQuranRequestDetail> = {
    service: 'NewRequestForQuran',
    entityName: 'qz_requestforquran',
    client: inject(RequestForQuranClient),
    termsAndConditions: { audience: '1', group: '4', card: '5' },
    titles: { new: 'forms.headers.requestForQuran', preview: 'forms.headers.requestForQuran' },
    accountMapping: {
      emailOfRequester: 'emailAddress',
      requester: 'person.fullName',
      mobileNumber: 'person.mobileNumber',
      nationality: 'person.nationality',
      gender: 'contact.gender.value',
    },
    definitions: { new: definition },
    extraOptionLists: { size: onlyOptionSet('qz_quransubentity') },
  };

  /**
   * Undefined until the view has been created, so callers need optional chaining.
   */
  private readonly copiesTable = viewChild(CopiesTableComponent);

  protected get copiesPerSize(): CopiesPerSize[] {
    // Gives an empty table while the model has no list yet.
    return this.model()['quranSizeList'] ?? [];
  }

  /**
   * Creates one row per size with a count of 0, which is valid input but does not satisfy the
   * minimum of one copy in total.
   */
  protected override getDefaultFormValues() {
    const sizes = this.getOptions('size') ?? [];
    return { quranSizeList: sizes.map((size): CopiesPerSize => ({ size, numberOfCopies: 0 })), totalNumber: 0 };
  }

  protected updateCopyCount(changedRow: CopiesPerSize) {
    // Compares sizes by object identity, so the table must send back the size object of the row
    // itself, not a copy.
    const quranSizeList = this.copiesPerSize.map((row) => (row.size === changedRow.size ? changedRow : row));
    // List and total change in one step so that they cannot disagree. With counts 2, 0 and 3,
    // changing the second to '4' gives 9, as getTotalCopies converts text to numbers and leaves
    // out invalid counts.
    this.patchModel({ quranSizeList, totalNumber: getTotalCopies(quranSizeList) });
  }

  /** Returns an error if a number of copies is invalid, or if the user has not requested any copies. */
  protected override findSubmitError(): SubmitError | undefined {
    const invalidRow = this.copiesPerSize.findIndex((row) => !hasValidCount(row));
    // Has to come before the check of the total. Invalid counts do not add to the total, so '2.5'
    // as the only entry would otherwise be reported as no copies requested.
    if (invalidRow >= 0) return this.createCopiesError('forms.validations.quantityShouldNotContainDots', invalidRow);
    const hasRequestedCopies = this.model()['totalNumber'] > 0;
    if (!hasRequestedCopies) return this.createCopiesError('forms.notifications.submit.atLeastOneQuranValidation', 0);
    return undefined;
  }

  private createCopiesError(messageKey: string, rowIndex: number): SubmitError {
    // Points to the box around the input, using the ID that the table itself generates.
    return { messageKey, field: { id: this.copiesTable()?.getCopyCountCellId(rowIndex) } };
  }

  protected override adaptRequestBodyToApi(requestBody: Model): Model {
    // Reads the rows from the model and sends only the value of each size, without its label.
    const quranSizeList = this.copiesPerSize.map(({ size, numberOfCopies }) => ({ size: size?.value, numberOfCopies }));
    // The new list follows the spread so that it replaces the one with full size objects. The form
    // has no file fields, so the documents are an empty list.
    return { ...requestBody, quranSizeList, documents: [] };
  }
}

export const NewRequestForQuranPageModule: Routes = [{ path: '', component: NewRequestForQuranPage }];
