/*
 * Follows the event requests of the listing page through entering, a language change and a return
 * of the connection. The page runs without its template against a stubbed client, and the number
 * of event requests is the only thing checked.
 */
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute } from '@angular/router';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { Observable, of, throwError } from 'rxjs';
import { RamadanEventsClient } from '../../api/ramadan-events';
import { CommonService } from '../../common/common.service';
import { CatagoryListingPage } from './catagory-listing.page';

it('CatagoryListingPage reloads the events after a language change even if the subcategories fail to load at first', () => {
  let subCategoryResponse: Observable<object> = of([]);
  const events = vi.fn(() => of({ items: [] }));
  const client = {
    getEventCategory: () => of([]),
    // Reads the variable at call time, so the test can switch between success and failure after
    // the page exists.
    getSubEventCategoryDetailsByCategoryDetailsId: () => subCategoryResponse,
    getEventBySubDetailsCategoryAndDetailsCategory: events,
  };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: CommonService, useValue: { showGenericError: () => undefined } },
      { provide: RamadanEventsClient, useValue: client },
      { provide: ActivatedRoute, useValue: { snapshot: { params: { id: '1' } } } },
    ],
  });
  // The field initializers call `inject`, which needs an injection context.
  const page = TestBed.runInInjectionContext(() => new CatagoryListingPage());
  page.ionViewWillEnter();
  expect(events).toHaveBeenCalledTimes(1);
  subCategoryResponse = throwError(() => new Error('no connection'));
  TestBed.inject(TranslateService).use('en');
  expect(events).toHaveBeenCalledTimes(1);
  subCategoryResponse = of([]);
  // Browsers send this event when the connection returns. The second request for events is
  // expected only now.
  window.dispatchEvent(new Event('online'));
  expect(events).toHaveBeenCalledTimes(2);
});
