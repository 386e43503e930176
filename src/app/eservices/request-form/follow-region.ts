import { effect, inject, untracked } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { TranslateService } from '@ngx-translate/core';
import { catchError, defer, EMPTY, finalize, Observable, of, startWith, Subject, switchMap } from 'rxjs';
import { LookupsClient } from '../../api/lookups';
import { renamed, valueOf } from '../../forms/choice-lists.service';
import { chosen } from '../../forms/definition';
import { FormService } from '../../forms/form.service';
import { CommonService } from '../../shell/common.service';
import type { RequestPage } from './request-page';

interface MosqueFields {
  region: string;
  mosque: string;
  /** Shows the type of the chosen mosque. */
  type?: string;
  /** The choice in another field with which the form asks for a mosque at all. */
  place?: { key: string; choice: string | number };
  /** The mosque outlasts a change of the region. */
  keepsMosque?: boolean;
  /** The operation that lists the mosques of a region. */
  list?: 'getMosquesByRegionId' | 'getMosquesByRegionIdandIncludeQuranMemoizations';
}

/**
 * Offers the mosques of the region that a form holds, in every form that the page draws. Pages call it once, when they are
 * made:
 *
 *     followRegion(this, { region: 'region', mosque: 'mosque', type: 'mosqueType' });
 *
 * A region that the user chooses clears the mosque. One that came with a stored request keeps it.
 */
export function followRegion(
  page: Pick<RequestPage, 'fields' | 'model' | 'fill'>,
  { region, mosque, type, place, keepsMosque, list = 'getMosquesByRegionId' }: MosqueFields,
) {
  const lookups = inject(LookupsClient);
  const formService = inject(FormService);
  const commonService = inject(CommonService);
  const language = toSignal(inject(TranslateService).onLangChange);
  const regions = new Subject<string>();
  const mosques = new Subject<string>();
  let current: string;

  const mosquesOf = (id: string) =>
    defer(() => {
      commonService.showLoader = true;
      return lookups[list](id).pipe(finalize(() => (commonService.showLoader = false)));
    });
  newest(regions, mosquesOf).subscribe((choices) => {
    formService.setDropdownValue(page.fields(), mosque, choices ?? []);
    page.fill({ [mosque]: renamed(page.model()[mosque], choices ?? []) });
  });
  if (type)
    newest(mosques, (id) => lookups.getMosquesById(id)).subscribe((found) => page.fill({ [type]: found?.type }));

  const offer = () => regions.next(!place || chosen(page.model()[place.key], place.choice) ? current : '');
  const whenChosen = (key: string, then: (id: string) => void) => {
    const props = formService.getField(key, page.fields())?.props;
    if (props) props['onChange'] = ({ value }: { value: unknown }) => then(idOf(value));
  };

  effect(() => {
    language();
    page.fields();
    untracked(() => {
      const model = page.model();
      current = idOf(model[region]);
      offer();
      mosques.next(idOf(model[mosque]));
      whenChosen(mosque, (id) => mosques.next(id));
      whenChosen(region, (id) => {
        if (id === current) return;
        current = id;
        if (!keepsMosque) {
          page.fill({ [mosque]: undefined, ...(type && { [type]: undefined }) });
          mosques.next('');
        }
        offer();
      });
      if (place) whenChosen(place.key, offer);
    });
  });
}

const idOf = (choice: unknown) => String(valueOf(choice) ?? '');

/** The answer to the newest question, and nothing until it has come. */
const newest = <T>(ids: Observable<string>, ask: (id: string) => Observable<T | null>) =>
  ids.pipe(
    switchMap((id) =>
      id
        ? ask(id).pipe(
            catchError(() => of(null)),
            startWith(null),
          )
        : EMPTY,
    ),
    takeUntilDestroyed(),
  );
