import { inject } from '@angular/core';
import { Observable, of, Subject, tap } from 'rxjs';
import { LookupsClient } from '../../api/lookups';
import { OptionItem } from '../../api/shared';
import { CommonService } from '../../common/common.service';
import { valueOf } from '../../forms/choice-lists.service';
import { chosen } from '../../forms/definition';
import { followChoice, FormOwner, offerChoices } from './follow-choice';

interface MosqueFields {
  region: string;
  mosque: string;
  /** Shows the type of the chosen mosque. */
  type?: string;
  /** The choice in another field with which the form asks for a mosque at all. */
  place?: { key: string; choice: string | number };
  /** Reads the mosques that are offered until a region is chosen; without it there are none. */
  all?: () => Observable<OptionItem[] | null>;
  /** The operation that lists the mosques of a region. */
  list?: 'getMosquesByRegionId' | 'getMosquesByRegionIdandIncludeQuranMemoizations';
}

/** Stands for the region while the form asks for no mosque. */
const NOWHERE = 'nowhere';

/**
 * Offers the mosques of the region that a form holds, in every form that the page draws. Pages call it once, when they are
 * made:
 *
 *     followRegion(this, { region: 'region', mosque: 'mosque', type: 'mosqueType' });
 *
 * A region that the user chooses clears the mosque. One that came with a stored request keeps it.
 */
export function followRegion(
  page: FormOwner,
  { region, mosque, type, place, all, list = 'getMosquesByRegionId' }: MosqueFields,
) {
  const lookups = inject(LookupsClient);
  const commonService = inject(CommonService);
  const regions = new Subject<string>();
  // what could not be read in a new language stays in the former one
  const read = (id: string) => lookups.getMosquesById(id).pipe(tap((found) => page.fill({ [type!]: found?.type })));
  const types = type && page.needs(type, page.loads(read));

  offerChoices(page, mosque, regions, (id) => {
    if (id === NOWHERE) return of(null);
    if (!id) return all?.() ?? of(null);
    return commonService.covered(lookups[list](id));
  });
  const offer = () => {
    const model = page.model();
    const isAsked = !place || chosen(model[place.key], place.choice);
    regions.next(isAsked ? String(valueOf(model[region]) ?? '') : NOWHERE);
  };
  followChoice(page, region, (_, byUser) => {
    if (byUser) {
      page.fill({ [mosque]: undefined, ...(type && { [type]: undefined }) });
      if (types) types.stop();
    }
    offer();
  });
  if (place) followChoice(page, place.key, (_, byUser) => byUser && offer());

  if (!types) return;
  followChoice(page, mosque, (id, byUser) => {
    if (byUser) page.fill({ [type]: undefined });
    if (id) types.ask(id);
    else types.stop();
  });
}
