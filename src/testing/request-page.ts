import { Component } from '@angular/core';
import { Observable, of } from 'rxjs';
import { CreateResult } from '../app/api/shared';
import { RequestConfig, RequestError, StoredRequest } from '../app/eservices/request-form/request-config';
import { RequestPage } from '../app/eservices/request-form/request-page';
import { dropdown, row, text } from '../app/forms/form-definition';

/** Request or permit that the mock API client returns. */
export interface TestRequest extends StoredRequest {
  city?: string;
  isCanceled?: boolean;
}

const countries = { records: 'qz_nationality', operation: 'getLookups' } as const;
export const mockClient = {
  getRequest: vi.fn((): Observable<TestRequest | null> => of(null)),
  createOrModifyOrRenewRequest: vi.fn((): Observable<CreateResult | null> =>
    of(new CreateResult({ isSuccess: true, requestNumber: 'V-1' })),
  ),
};

/** The result of the eligibility check on `TestRequestPage`. Tests can replace it. */
export const eligibility: { error: Observable<RequestError | undefined> } = { error: of(undefined) };

/** A request page with a minimal config, for tests of the base class `RequestPage`. */
@Component({ template: '' })
export class TestRequestPage extends RequestPage<TestRequest> {
  override readonly config: RequestConfig<TestRequest> = {
    service: 'NewQiblaDirection',
    entityName: 'qz_test',
    client: mockClient,
    titles: { new: 'new', modify: 'modify', preview: 'preview', correction: 'correction' },
    slugs: { modify: 'change' },
    actionNeeded: { modify: '4' },
    accountMapping: { name: 'contact.firstName', city: 'contact.address', country: 'contact.nationality' },
    definitions: {
      new: () => [
        row([text('name', 'name'), text('city', 'city'), dropdown('country', 'country', { from: countries })]),
      ],
    },
    blockingErrors: [
      { appliesTo: ({ isCanceled }) => isCanceled, message: 'errorMessageWasCanceled' },
      { appliesTo: ({ isApproved }) => !isApproved, message: 'errorMessageNotApproved' },
    ],
  };

  protected override checkEligibility() {
    return eligibility.error;
  }

  protected override getDefaultFormValues() {
    return { home: this.getOptions('country')?.[0] };
  }

  /** Throws an error if the request has no ID, as the real API clients do. */
  protected override checkIfChangeIsAllowed({ id }: TestRequest): Observable<undefined> {
    if (!id) throw new Error("The parameter 'id' must be defined.");
    return of(undefined);
  }
}
