import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import {
  LocatingAPlotOfLandToBuildMasjidClient,
  LocatingAPlotOfLandToBuildMasjidRequestDetail,
} from '../../../api/locating-a-plot-of-land-to-build-masjid';
import { getOptionValue } from '../../../forms/option-lists.service';
import { SubmitError } from '../../../forms/submit-error';
import { RequestConfig, submittedTitles } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { definition } from './new-locating-a-plot-of-land-to-build-masjid.definition';
import { PlotCatalogue } from './plot-catalogue';
import { PlotListComponent } from './plot-list.component';

/** Page where a user requests a plot of land to build a mosque. */
@Component({
  selector: 'app-new-locating-a-plot-of-land-to-build-masjid',
  imports: [PlotListComponent, RequestFormComponent],
  template: '<app-request-form [page]="this"><app-plot-list [catalogue]="plotCatalogue" /></app-request-form>',
})
export class NewLocatingAPlotOfLandToBuildMasjidPage extends RequestPage<LocatingAPlotOfLandToBuildMasjidRequestDetail> {
  readonly plotCatalogue = new PlotCatalogue(this);

  override readonly config: RequestConfig<LocatingAPlotOfLandToBuildMasjidRequestDetail> = {
    service: 'NewLocatingAPlotOfLandToBuildMasjid',
    entityName: 'qz_locatingplotofland_masjid',
    client: inject(LocatingAPlotOfLandToBuildMasjidClient),
    titles: {
      new: 'forms.headers.locatingAPlotOfLandToBuildMasjidNew',
      ...submittedTitles('forms.headers.locatingAPlotOfLandToBuildMasjidModify'),
    },
    omitsPreviousDocuments: true,
    accountMapping: {
      fullName: 'contact.fullName',
      nationality: 'contact.nationality',
      contactNumber: 'contact.mobileNumber',
      email: 'contact.emailAddress',
      landlineNumber: 'contact.homeNumber',
      fax: 'contact.fax',
    },
    definitions: {
      new: () => definition(() => this.plotCatalogue.loadFilteredPlotPage()),
    },
  };

  protected override loadPageData() {
    this.plotCatalogue.reloadPlots();
    super.loadPageData();
  }

  protected override getFormValuesFromStoredRequest({ landnumberId }: LocatingAPlotOfLandToBuildMasjidRequestDetail) {
    return { landnumberId: getOptionValue(landnumberId) };
  }

  protected override showForm() {
    super.showForm();
    // The form can contain filters, because it keeps its input when the user leaves the page.
    this.plotCatalogue.reloadPlots(1);
  }

  protected override findSubmitError(): SubmitError | undefined {
    const hasSelectedPlot = !!this.plotCatalogue.selectedPlotId();
    return hasSelectedPlot ? undefined : { messageKey: 'forms.notifications.submit.selectLand' };
  }
}

export const NewLocatingAPlotOfLandToBuildMasjidPageModule: Routes = [
  { path: '', component: NewLocatingAPlotOfLandToBuildMasjidPage },
];
