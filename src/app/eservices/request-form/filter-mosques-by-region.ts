import { inject } from '@angular/core';
import { of } from 'rxjs';
import { LookupsClient } from '../../api/lookups';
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

/** Shows the type of the selected mosque in a text field, such as "Friday mosque". */
export function showMosqueType(page: FormPage, mosqueKey: string, typeKey: string) {
  const lookups = inject(LookupsClient);
  watchSelection(page, mosqueKey, ({ selectedId: mosqueId, isUserChange }) => {
    const showType = (mosque?: { type?: string } | null) => page.patchModel({ [typeKey]: mosque?.type });
    // A new contract must contain the type of its mosque, so the user selects the mosque again if the type fails to load.
    // The correction of a contract does not contain the type.
    const keepsSelection = !isUserChange && !!page.submittedRequest();
    if (mosqueId) page.loadForSelection(mosqueKey, lookups.getMosquesById(mosqueId), showType, { keepsSelection });
    else showType();
  });
}
