import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import {
  LocatingAPlotOfLandToBuildMasjidClient,
  LocatingAPlotOfLandToBuildMasjidRequestDetail,
} from '../../../api/locating-a-plot-of-land-to-build-masjid';
import { valueOf } from '../../../forms/choice-lists.service';
import { RequestDeclaration, sent } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { definition } from './new-locating-a-plot-of-land-to-build-masjid.definition';
import { PlotCatalogue } from './plot-catalogue';
import { PlotListComponent } from './plot-list.component';

/** Somebody asks for one of the department's plots of land, to build a mosque on it. */
@Component({
  selector: 'app-new-locating-a-plot-of-land-to-build-masjid',
  imports: [PlotListComponent, RequestFormComponent],
  template: '<app-request-form [page]="this"><app-plot-list [catalogue]="plots" /></app-request-form>',
})
export class NewLocatingAPlotOfLandToBuildMasjidPage extends RequestPage<LocatingAPlotOfLandToBuildMasjidRequestDetail> {
  readonly plots = new PlotCatalogue(this);

  override readonly request: RequestDeclaration<LocatingAPlotOfLandToBuildMasjidRequestDetail> = {
    service: 'NewLocatingAPlotOfLandToBuildMasjid',
    entityName: 'qz_locatingplotofland_masjid',
    client: inject(LocatingAPlotOfLandToBuildMasjidClient),
    titles: {
      new: 'forms.headers.locatingAPlotOfLandToBuildMasjidNew',
      ...sent('forms.headers.locatingAPlotOfLandToBuildMasjidModify'),
    },
    onlyNewFiles: true,
    account: {
      fullName: 'contact.fullName',
      nationality: 'contact.nationality',
      contactNumber: 'contact.mobileNumber',
      email: 'contact.emailAddress',
      landlineNumber: 'contact.homeNumber',
      fax: 'contact.fax',
    },
    definitions: {
      new: () =>
        definition(() => {
          this.plots.filter();
          this.plots.list.tellIfFailed();
        }),
    },
  };

  protected override load() {
    this.whileShown(this.translate.onLangChange).subscribe(() => this.plots.show());
    this.plots.show();
    return super.load();
  }

  protected override fromStored({ landnumberId }: LocatingAPlotOfLandToBuildMasjidRequestDetail) {
    return { landnumberId: valueOf(landnumberId) };
  }

  protected override draw(request?: LocatingAPlotOfLandToBuildMasjidRequestDetail) {
    super.draw(request);
    this.plots.begin();
  }

  protected override objection(): string | undefined {
    return this.plots.chosenId() ? undefined : 'forms.notifications.submit.selectLand';
  }
}

export const NewLocatingAPlotOfLandToBuildMasjidPageModule: Routes = [
  { path: '', component: NewLocatingAPlotOfLandToBuildMasjidPage },
];
