import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { Subject } from 'rxjs';
import { Page } from '../../api/shared';
import { CommonService } from '../../common/common.service';
import { RamadanListPage } from './ramadan-list-page';

class TestList extends RamadanListPage<string> {
  readonly asked: number[] = [];
  answer = new Subject<Page<string> | null>();

  protected read(page: number) {
    this.asked.push(page);
    return (this.answer = new Subject());
  }
}

describe('RamadanListPage', () => {
  it('shows the number of the page that was asked for, once that page is there', () => {
    TestBed.configureTestingModule({
      providers: [provideTranslateService(), { provide: CommonService, useValue: {} }],
    });
    const list = TestBed.runInInjectionContext(() => new TestList());
    const answer = (item: string) =>
      list.answer.next({ items: [item], totalCountRecords: 25, pageIndex: 0, pageSize: 0 });
    const shown = () => [list.rows.items()?.[0], list.rows.pageIndex(), list.rows.lastPage()];
    list.ionViewWillEnter();
    answer('a');
    expect(shown()).toEqual(['a', 1, 3]);
    list.onPaginationChange(2);
    answer('b');
    expect(shown()).toEqual(['b', 2, 3]);

    for (const fail of [() => list.answer.error('no connection'), () => list.answer.next(null)]) {
      list.onPaginationChange(3);
      fail();
      list.answer.complete();
      expect(shown()).toEqual(['b', 2, 3]);
      list.ionViewWillLeave();
      list.ionViewWillEnter();
    }
    expect(list.asked).toEqual([1, 2, 3, 2, 3, 2]);
  });
});
