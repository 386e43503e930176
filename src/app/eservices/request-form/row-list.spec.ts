import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { firstValueFrom, Subject } from 'rxjs';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { Model } from '../../forms/definition';
import type { RequestPage } from './request-page';
import { RowList } from './row-list';

describe('RowList', () => {
  const [stored, other, added] = [{ id: 'a' }, { id: 'b' }, { id: 0 }] as Model[];
  const dialogs = { message: async () => 'onConfirm', error: vi.fn() };
  const send = (request: Subject<null>) => firstValueFrom(request).catch(() => undefined);
  const settled = () => new Promise((resolve) => setTimeout(resolve));

  it('keeps a stored row until the back office has deleted it, and what was added meanwhile', async () => {
    TestBed.configureTestingModule({
      providers: [
        provideTranslateService(),
        { provide: CommonService, useValue: { send } },
        { provide: DialogService, useValue: dialogs },
      ],
    });
    const model = signal<Model>({ rows: [stored, other] });
    const page = {
      model,
      rowLists: [],
      mode: () => 'correction',
      stored: () => ({ rows: [stored, other] }),
      fill: (values: Model) => model.update((former) => ({ ...former, ...values })),
    };
    let answer!: Subject<null>;
    const texts = { incomplete: '', count: '', remove: '' };
    const list = TestBed.runInInjectionContext(
      () =>
        new RowList(page as unknown as RequestPage, {
          key: 'rows',
          cells: {},
          least: 1,
          texts,
          delete: () => (answer = new Subject()),
        }),
    );

    list.remove(stored);
    await settled();
    page.fill({ rows: [...list.rows, added] });
    expect(list.rows).toEqual([stored, other, added]);
    answer.error(new Error());
    await settled();
    expect(dialogs.error).toHaveBeenCalledOnce();
    expect(list.rows).toEqual([stored, other, added]);

    list.remove(stored);
    await settled();
    answer.next(null);
    await settled();
    expect(list.rows).toEqual([other, added]);
  });
});
