import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { map, Observable, of, Subject } from 'rxjs';
import { LookupsClient } from '../../../api/lookups';
import {
  RegisterInCompetitionTolvaneCentersClient,
  RegisterInCompetitionTolvaneCentersRequestDetail,
} from '../../../api/register-in-competition-tolvane-centers';
import { OptionItem } from '../../../api/shared';
import { records } from '../../../forms/option-lists.service';
import { mustContainLetter } from '../../../forms/form-definition';
import { loadDependentOptions, watchField } from '../../request-form/dependent-options';
import { RequestConfig, submittedTitles } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import {
  categoriesWithoutSubcategories,
  categoryNameFields,
  definition,
} from './new-register-in-competition-tolvane-centers.definition';

const title = 'forms.headers.registerInCompetition(TolvaneCenters)';
const allSubcategories = records('qz_competitionsubcategories', categoryNameFields, 'getEntityNameAndId');

/** Page to register for the Quran competition of the Tolvane centres. */
@Component({
  selector: 'app-new-register-in-competition-tolvane-centers',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewRegisterInCompetitionTolvaneCentersPage extends RequestPage<RegisterInCompetitionTolvaneCentersRequestDetail> {
  private readonly lookupsClient = inject(LookupsClient);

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
    definitions: { new: () => definition(mustContainLetter), stored: () => definition({}) },
  };

  constructor() {
    super();
    const categories = new Subject<string>();
    loadDependentOptions(this, 'competitionSubCategories', categories, (category) => this.loadSubcategories(category));
    watchField(this, 'competitionCategories', (category, byUser) => {
      if (byUser) this.patchModel({ competitionSubCategories: undefined });
      categories.next(category);
    });
  }

  /** Loads the subcategories of a competition category. If no category is selected, loads all subcategories. */
  private loadSubcategories(categoryId: string): Observable<OptionItem[] | null> {
    if (categoriesWithoutSubcategories.includes(categoryId)) return of([]);
    if (!categoryId) return this.optionListService.loadOptions({ all: allSubcategories }).pipe(map(({ all }) => all));
    const subcategories = this.lookupsClient.getCompetitionSubCategoriesByCategoryId(categoryId);
    return this.commonService.withLoadingOverlay(subcategories);
  }
}

export const NewRegisterInCompetitionTolvaneCentersPageModule: Routes = [
  { path: '', component: NewRegisterInCompetitionTolvaneCentersPage },
];
