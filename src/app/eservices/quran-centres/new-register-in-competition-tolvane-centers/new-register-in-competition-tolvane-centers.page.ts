import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { map, Observable, of, Subject } from 'rxjs';
import { LookupsClient } from '../../../api/lookups';
import {
  RegisterInCompetitionTolvaneCentersClient,
  RegisterInCompetitionTolvaneCentersRequestDetail,
} from '../../../api/register-in-competition-tolvane-centers';
import { OptionItem } from '../../../api/shared';
import { records } from '../../../forms/choice-lists.service';
import { letters } from '../../../forms/definition';
import { followChoice, offerChoices } from '../../request-form/follow-choice';
import { RequestDeclaration, sent } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { definition, names, undivided } from './new-register-in-competition-tolvane-centers.definition';

const title = 'forms.headers.registerInCompetition(TolvaneCenters)';
const allSubCategories = records('qz_competitionsubcategories', names, 'getEntityNameAndId');

/** A person takes part in the Quran competition of the Tolvane centres. */
@Component({
  selector: 'app-new-register-in-competition-tolvane-centers',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewRegisterInCompetitionTolvaneCentersPage extends RequestPage<RegisterInCompetitionTolvaneCentersRequestDetail> {
  private readonly lookups = inject(LookupsClient);

  override readonly request: RequestDeclaration<RegisterInCompetitionTolvaneCentersRequestDetail> = {
    service: 'NewRegisterInCompetition',
    entityName: 'qz_competition_tolvanecenters',
    client: inject(RegisterInCompetitionTolvaneCentersClient),
    termsAndConditions: { audience: '1', group: '10', card: '11' },
    disclaims: true,
    titles: { new: `${title}New`, ...sent(`${title}Modify`) },
    onlyNewFiles: true,
    account: {
      email: 'contact.emailAddress',
      parentMobileNumber: 'contact.mobileNumber',
      nationality: 'contact.nationality',
    },
    definitions: { new: () => definition(letters), stored: () => definition({}) },
  };

  constructor() {
    super();
    const categories = new Subject<string>();
    offerChoices(this, 'competitionSubCategories', categories, (category) => this.subCategoriesOf(category));
    followChoice(this, 'competitionCategories', (category, byUser) => {
      if (byUser) this.fill({ competitionSubCategories: undefined });
      categories.next(category);
    });
  }

  private subCategoriesOf(category: string): Observable<OptionItem[] | null> {
    if (undivided.includes(category)) return of([]);
    if (!category) return this.choiceLists.load({ all: allSubCategories }).pipe(map(({ all }) => all));
    return this.commonService.covered(this.lookups.getCompetitionSubCategoriesByCategoryId(category));
  }
}

export const NewRegisterInCompetitionTolvaneCentersPageModule: Routes = [
  { path: '', component: NewRegisterInCompetitionTolvaneCentersPage },
];
