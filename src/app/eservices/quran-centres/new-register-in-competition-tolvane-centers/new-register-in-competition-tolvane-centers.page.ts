import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { of } from 'rxjs';
import { LookupsClient } from '../../../api/lookups';
import {
  RegisterInCompetitionTolvaneCentersClient,
  RegisterInCompetitionTolvaneCentersRequestDetail,
} from '../../../api/register-in-competition-tolvane-centers';
import { mustContainLetter } from '../../../forms/form-definition';
import { loadDependentOptions } from '../../request-form/dependent-options';
import { RequestConfig, submittedTitles } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { categoriesWithoutSubcategories, definition } from './new-register-in-competition-tolvane-centers.definition';

const title = 'forms.headers.registerInCompetition(TolvaneCenters)';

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
    loadDependentOptions(this, {
      key: 'competitionSubCategories',
      parentKey: 'competitionCategories',
      loadOptions: (categoryId) =>
        categoriesWithoutSubcategories.includes(categoryId)
          ? of([])
          : this.lookupsClient.getCompetitionSubCategoriesByCategoryId(categoryId),
    });
  }
}

export const NewRegisterInCompetitionTolvaneCentersPageModule: Routes = [
  { path: '', component: NewRegisterInCompetitionTolvaneCentersPage },
];
