import { inject } from '@angular/core';
import { of } from 'rxjs';
import { LookupsClient } from '../../api/lookups';
import { withFallback } from '../../forms/option-lists.service';
import { loadDependentOptions, watchSelection } from './dependent-options';
import type { FormPage } from './form-page';

interface MosqueFields {
  region: string;
  mosque: string;
  /** API operation that loads the mosques of a region. The second one also loads its Quran memorisation centres. */
  operation?: 'getMosquesByRegionId' | 'getMosquesByRegionIdandIncludeQuranMemoizations';
  /** Whether the form shows the mosque field. By default, it always does. */
  isMosqueNeeded?: () => boolean;
}

/**
 * Shows only the mosques of the selected region in the mosque field. Must be called in the constructor of the page:
 *
 *     filterMosquesByRegion(this, { region: 'region', mosque: 'mosqueName' });
 */
export function filterMosquesByRegion(
  page: FormPage,
  { region, mosque, operation = 'getMosquesByRegionId', isMosqueNeeded = () => true }: MosqueFields,
) {
  const lookups = inject(LookupsClient);
  loadDependentOptions(page, {
    key: mosque,
    parentKey: region,
    loadOptions: (regionId) => {
      // A read-only form needs no options, because the stored mosque contains its name.
      const needsOptions = !page.isReadOnly() && isMosqueNeeded();
      return needsOptions ? lookups[operation](regionId) : of([]);
    },
  });
}

/**
 * Shows the type of the selected mosque in a text field, such as "Friday mosque". If the type fails to load twice, the field
 * stays empty, because the back office accepts a contract without it.
 */
export function showMosqueType(page: FormPage, mosqueKey: string, typeKey: string) {
  const lookups = inject(LookupsClient);
  const loadMosque = (mosqueId: string) => lookups.getMosquesById(mosqueId).pipe(withFallback(null));
  watchSelection(page, mosqueKey, ({ selectedId: mosqueId }) => {
    const showType = (mosque?: { type?: string } | null) => page.patchModel({ [typeKey]: mosque?.type });
    if (mosqueId) page.loadForSelection(mosqueKey, loadMosque(mosqueId), showType);
    else showType();
  });
}
