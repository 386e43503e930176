import { inject } from '@angular/core';
import { Observable, of, Subject, tap } from 'rxjs';
import { LookupsClient } from '../../api/lookups';
import { OptionItem } from '../../api/shared';
import { CommonService } from '../../common/common.service';
import { getOptionValue } from '../../forms/option-lists.service';
import { isOptionSelected, Model } from '../../forms/form-definition';
import { FormHost, loadDependentOptions, watchField } from './dependent-options';

interface MosqueFields {
  region: string;
  mosque: string;
  /** Shows the type of the chosen mosque. */
  type?: string;
  /** The choice in another field with which the form asks for a mosque at all. */
  enabledBy?: { key: string; option: string | number };
  /** Reads the mosques that are offered until a region is chosen; without it there are none. */
  loadAllMosques?: () => Observable<OptionItem[] | null>;
  /** The operation that lists the mosques of a region. */
  operation?: 'getMosquesByRegionId' | 'getMosquesByRegionIdandIncludeQuranMemoizations';
}

/** Stands for the region while the form asks for no mosque. */
const NO_MOSQUE = 'nowhere';

/**
 * Offers the mosques of the region that a form holds, in every form that the page draws. Pages call it once, when they are
 * made:
 *
 *     followRegion(this, { region: 'region', mosque: 'mosque', type: 'mosqueType' });
 *
 * A region that the user chooses clears the mosque. One that came with a stored request keeps it.
 */
export function filterMosquesByRegion(
  page: FormHost,
  { region, mosque, type, enabledBy, loadAllMosques, operation = 'getMosquesByRegionId' }: MosqueFields,
) {
  const lookups = inject(LookupsClient);
  const commonService = inject(CommonService);
  const regionChanges = new Subject<string>();
  // what could not be read in a new language stays in the former one
  const loadMosqueType = (id: string) =>
    lookups.getMosquesById(id).pipe(tap((response) => page.patchModel({ [type!]: response?.type })));
  const typeLoader = type && page.requireBeforeSubmit(type, page.createLoader(loadMosqueType));

  loadDependentOptions(page, mosque, regionChanges, (id) => {
    if (id === NO_MOSQUE) return of(null);
    if (!id) return loadAllMosques?.() ?? of(null);
    return commonService.withLoadingOverlay(lookups[operation](id));
  });
  const updateMosques = () => {
    const model = page.model();
    const needsMosque = !enabledBy || isOptionSelected(model[enabledBy.key], enabledBy.option);
    const regionId = String(getOptionValue(model[region]) ?? '');
    regionChanges.next(needsMosque ? regionId : NO_MOSQUE);
  };
  const clearMosque = () => {
    const clearedValues: Model = { [mosque]: undefined };
    if (type) clearedValues[type] = undefined;
    page.patchModel(clearedValues);
    if (typeLoader) typeLoader.cancel();
  };
  watchField(page, region, (_, byUser) => {
    if (byUser) clearMosque();
    updateMosques();
  });
  if (enabledBy)
    watchField(page, enabledBy.key, (_, byUser) => {
      if (byUser) updateMosques();
    });

  if (!typeLoader) return;
  watchField(page, mosque, (id, byUser) => {
    if (byUser) page.patchModel({ [type]: undefined });
    if (id) typeLoader.load(id);
    else typeLoader.cancel();
  });
}
