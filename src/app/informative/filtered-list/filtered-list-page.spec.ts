import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { of, Subject } from 'rxjs';
import { Page } from '../../api/shared';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { dropdown, row, text } from '../../forms/form-definition';
import { FilteredListPage, ListConfig } from './filtered-list-page';

class TestPage extends FilteredListPage<string> {
  readonly requests: unknown[][] = [];
  response = new Subject<Page<string> | null>();

  override readonly config: ListConfig<string> = {
    createFilterFields: () => [
      row([text('name', ''), dropdown('area', '', { from: () => of([this.createAreaOption()]) })]),
    ],
    loadAll: (page, size) => this.recordRequest('all', page, size),
    loadFiltered: (filter, page, size) => this.recordRequest(filter, page, size),
  };

  createAreaOption = () =>
    ({ value: '7', label: this.translate.getCurrentLang() === 'ar' ? 'المرسى' : 'Al Marsa' }) as never;

  private recordRequest(...args: unknown[]) {
    this.requests.push(args);
    return (this.response = new Subject());
  }
}

describe('FilteredListPage', () => {
  let page: TestPage;
  const respondWith = (result: Page<string> | null) => page.response.next(result);
  const getLastRequest = () => page.requests.at(-1);

  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(),
        provideTranslateService(),
        { provide: CommonService, useValue: {} },
        { provide: DialogService, useValue: {} },
      ],
    });
    TestBed.inject(TranslateService).use('en');
    page = TestBed.runInInjectionContext(() => new TestPage());
    page.ionViewWillEnter();
  });

  it('loads each page of the list with the values of the filter form', () => {
    expect(page.requests).toEqual([['all', 1, 10]]);
    respondWith({ items: ['a'], totalCountRecords: 40, pageIndex: 1, pageSize: 20 });
    expect(page.rows.lastPage()).toBe(2);
    page.loadListPage(2);
    expect(getLastRequest()).toEqual(['all', 2, 20]);

    Object.assign(page.model(), { name: 'Noor', area: page.createAreaOption() });
    page.submit();
    expect(getLastRequest()).toEqual([{ name: 'Noor', area: '7' }, 1, 20]);
    page.loadListPage(3);
    TestBed.inject(TranslateService).use('ar');
    expect(getLastRequest()).toEqual([{ name: 'Noor', area: '7' }, 3, 20]);

    page.resetFilter();
    expect(getLastRequest()).toEqual(['all', 1, 20]);
  });

  it('loads the first page of the list if the requested page is empty', () => {
    for (const emptyPage of [null, { items: [], totalCountRecords: 0 }, { items: [], totalCountRecords: 1 }]) {
      page.loadListPage(2);
      respondWith(emptyPage);
      expect(getLastRequest()).toEqual(['all', 1, 10]);
      respondWith({ items: ['a'], totalCountRecords: 1, pageIndex: 1, pageSize: 10 });
      expect([page.rows.items(), page.rows.pageIndex()]).toEqual([['a'], 1]);
    }
  });
});
