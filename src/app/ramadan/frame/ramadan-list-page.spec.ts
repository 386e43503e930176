import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { Subject } from 'rxjs';
import { Page } from '../../api/shared';
import { CommonService } from '../../common/common.service';
import { RamadanListPage } from './ramadan-list-page';

class TestList extends RamadanListPage<string> {
  readonly requestedPages: number[] = [];
  response = new Subject<Page<string> | null>();

  protected loadListEntries(page: number) {
    this.requestedPages.push(page);
    return (this.response = new Subject());
  }
}

describe('RamadanListPage', () => {
  it('shows the entries of the requested page, and the same page after the user returns', () => {
    TestBed.configureTestingModule({
      providers: [provideTranslateService(), { provide: CommonService, useValue: {} }],
    });
    const list = TestBed.runInInjectionContext(() => new TestList());
    const respondWith = (item: string) =>
      list.response.next({ items: [item], totalCountRecords: 25, pageIndex: 0, pageSize: 0 });
    const getVisibleState = () => [list.rows.items()?.[0], list.rows.pageIndex(), list.rows.lastPage()];
    list.ionViewWillEnter();
    respondWith('a');
    expect(getVisibleState()).toEqual(['a', 1, 3]);
    list.onPaginationChange(2);
    respondWith('b');
    expect(getVisibleState()).toEqual(['b', 2, 3]);

    list.ionViewWillLeave();
    list.ionViewWillEnter();
    expect(list.requestedPages).toEqual([1, 2, 2]);
  });
});
