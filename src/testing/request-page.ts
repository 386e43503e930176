import { Component } from '@angular/core';
import { Observable, of } from 'rxjs';
import { CreateResult } from '../app/api/shared';
import { Reason, RequestDeclaration, StoredRequest } from '../app/eservices/request-form/request-declaration';
import { RequestPage } from '../app/eservices/request-form/request-page';
import { pickList, row, text } from '../app/forms/definition';

/** What a record brings into the form. */
export interface Stored extends StoredRequest {
  city?: string;
  isCanceled?: boolean;
}

const countries = { records: 'qz_nationality', operation: 'getLookups' } as const;
export const client = {
  getRequest: vi.fn((): Observable<Stored | null> => of(null)),
  createOrModifyOrRenewRequest: vi.fn((): Observable<CreateResult | null> =>
    of(new CreateResult({ isSuccess: true, requestNumber: 'V-1' })),
  ),
};

/** What the back office says of whoever enters. */
export const told: { admission: Observable<Reason | undefined> } = { admission: of(undefined) };

/** A request page as small as it can be. */
@Component({ template: '' })
export class TestPage extends RequestPage<Stored> {
  override readonly request: RequestDeclaration<Stored> = {
    service: 'NewQiblaDirection',
    entityName: 'qz_test',
    client,
    titles: { new: 'new', modify: 'modify', preview: 'preview', correction: 'correction' },
    slugs: { modify: 'change' },
    actionNeeded: { modify: '4' },
    account: { name: 'contact.firstName', city: 'contact.address', country: 'contact.nationality' },
    definitions: {
      new: () => [
        row([text('name', 'name'), text('city', 'city'), pickList('country', 'country', { from: countries })]),
      ],
    },
    refusals: [
      { when: ({ isCanceled }) => isCanceled, message: 'errorMessageWasCanceled' },
      { when: ({ isApproved }) => !isApproved, message: 'errorMessageNotApproved' },
    ],
  };

  protected override admission() {
    return told.admission;
  }

  protected override firstValues() {
    return { home: this.choicesOf('country')?.[0] };
  }

  /** Like a client, which does not even ask without the value of its path. */
  protected override check({ id }: Stored): Observable<undefined> {
    if (!id) throw new Error("The parameter 'id' must be defined.");
    return of(undefined);
  }
}
