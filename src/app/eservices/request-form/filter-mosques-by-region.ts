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
  /** Key of the text field that shows the type of the selected mosque, such as "Friday mosque". */
  type?: string;
  /**
   * Option that makes the mosque field necessary, and the key of the field with this option. By default, the form
   * always needs a mosque.
   */
  enabledBy?: { key: string; option: string | number };
  /** Loads the mosques that the user can select without a region. By default, there are none. */
  loadAllMosques?: () => Observable<OptionItem[] | null>;
  /** API operation that loads the mosques of a region. */
  operation?: 'getMosquesByRegionId' | 'getMosquesByRegionIdandIncludeQuranMemoizations';
}

/** Value that replaces the region ID if the form needs no mosque. */
const NO_MOSQUE = 'nowhere';

/**
 * Shows only the mosques of the selected region in the mosque field, and clears the field when the user selects another
 * region. Must be called in the constructor of the page:
 *
 *     filterMosquesByRegion(this, { region: 'region', mosque: 'mosque', type: 'mosqueType' });
 */
export function filterMosquesByRegion(
  page: FormHost,
  { region, mosque, type, enabledBy, loadAllMosques, operation = 'getMosquesByRegionId' }: MosqueFields,
) {
  const lookups = inject(LookupsClient);
  const commonService = inject(CommonService);
  const regionChanges = new Subject<string>();
  // If this API call fails after a language change, the field shows the mosque type in the previous language.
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
    if (typeLoader) typeLoader.clear();
  };
  watchField(page, region, (_, isUserChange) => {
    if (isUserChange) clearMosque();
    updateMosques();
  });
  if (enabledBy)
    watchField(page, enabledBy.key, (_, isUserChange) => {
      if (isUserChange) updateMosques();
    });

  if (!typeLoader) return;
  watchField(page, mosque, (id, isUserChange) => {
    if (isUserChange) page.patchModel({ [type]: undefined });
    if (id) typeLoader.load(id);
    else typeLoader.clear();
  });
}
