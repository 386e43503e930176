/*
 * Runs the registration for the competition and keeps the list of subcategories in step with the
 * selected category. Both a change of the category and the opening of a stored request lead to
 * `loadSubcategories`. If the API returns no entries, that method adds the category to a set,
 * which the form definition reads to hide the subcategory field.
 */
import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { of, tap } from 'rxjs';
import { LookupsClient } from '../../../api/lookups';
import {
  RegisterInCompetitionTolvaneCentersClient,
  RegisterInCompetitionTolvaneCentersRequestDetail,
} from '../../../api/register-in-competition-tolvane-centers';
import { mustContainLetter } from '../../../forms/form-definition';
import { withFallback } from '../../../forms/option-lists.service';
import { loadDependentOptions } from '../../request-form/dependent-options';
import { RequestConfig, submittedTitles } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { definition } from './new-register-in-competition-tolvane-centers.definition';

/**
 * Common start of the translation keys. With the endings `New` and `Modify`, it gives the titles
 * of new and of submitted requests.
 */
const title = 'forms.headers.registerInCompetition(TolvaneCenters)';

/** Page to register for the Quran competition of the Tolvane centres. */
@Component({
  selector: 'app-new-register-in-competition-tolvane-centers',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewRegisterInCompetitionTolvaneCentersPage extends RequestPage<RegisterInCompetitionTolvaneCentersRequestDetail> {
  private readonly lookupsClient = inject(LookupsClient);
  /** IDs of the competition categories without subcategories. The page adds each category whose list is empty. */
  private readonly categoriesWithoutSubcategories = new Set([
    'aeb84e64-246d-eb11-a2c6-00155d006f1c',
    '93f3f570-296d-eb11-a2c6-00155d006f1c',
    'aaa1a595-296d-eb11-a2c6-00155d006f1c',
    'b6aadcee-296d-eb11-a2c6-00155d006f1c',
  ]);

  override readonly config: RequestConfig<RegisterInCompetitionTolvaneCentersRequestDetail> = {
    service: 'NewRegisterInCompetition',
    entityName: 'qz_competition_tolvanecenters',
    client: inject(RegisterInCompetitionTolvaneCentersClient),
    termsAndConditions: { audience: '1', group: '10', card: '11' },
    hasDisclaimer: true,
    titles: { new: `${title}New`, ...submittedTitles(`${title}Modify`) },
    omitsPreviousDocuments: true,
    accountMapping: {
      email: 'contact.emailAddress',
      parentMobileNumber: 'contact.mobileNumber',
      nationality: 'contact.nationality',
    },
    definitions: {
      new: () => definition(mustContainLetter, this.categoriesWithoutSubcategories),
      // Stored requests get no extra options for the text fields, so `mustContainLetter` applies
      // only to new ones. Both forms share the same set of categories.
      stored: () => definition({}, this.categoriesWithoutSubcategories),
    },
  };

  constructor() {
    super();
    // Must follow `super()`, because the fields of this class, such as `config` and the set, get
    // their values only when that call returns.
    loadDependentOptions(this, {
      key: 'competitionSubCategories',
      parentKey: 'competitionCategories',
      loadOptions: (categoryId) => this.loadSubcategories(categoryId),
    });
  }

  /** Loads the subcategories before the form opens, so that their field does not disappear afterwards if there are none. */
  protected override loadRelatedData({ competitionCategories }: RegisterInCompetitionTolvaneCentersRequestDetail) {
    // Without a category there is nothing to load, and the empty list lets the form open at once.
    if (!competitionCategories) return of([]);
    // The set contains strings and compares strictly, hence `String`. The fallback comes after the
    // `tap` in `loadSubcategories`, so a list that it supplies does not mark the category as
    // empty.
    return this.loadSubcategories(String(competitionCategories.value)).pipe(withFallback([]));
  }

  private loadSubcategories(categoryId: string) {
    // A category known to have no subcategories needs no API call.
    if (this.categoriesWithoutSubcategories.has(categoryId)) return of([]);
    return this.lookupsClient.getCompetitionSubCategoriesByCategoryId(categoryId).pipe(
      tap((subcategories) => {
        // A missing list counts as empty. A failed call does not get here, so its category stays
        // out of the set and the next selection asks the API again.
        if (!subcategories?.length) this.categoriesWithoutSubcategories.add(categoryId);
      }),
    );
  }
}

export const NewRegisterInCompetitionTolvaneCentersPageModule: Routes = [
  { path: '', component: NewRegisterInCompetitionTolvaneCentersPage },
];
