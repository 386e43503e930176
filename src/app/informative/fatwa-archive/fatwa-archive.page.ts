import { Component, inject, signal } from '@angular/core';
import { ActivatedRoute, Params, Routes } from '@angular/router';
import { defer, tap } from 'rxjs';
import { PathValue } from '../../api/core';
import { FatwaArchiveClient, FatwaArchiveRecord } from '../../api/fatwa-archive';
import { LookupsClient } from '../../api/lookups';
import { OptionItem } from '../../api/shared';
import { CommonService } from '../../common/common.service';
import { skipEmptyResponse } from '../../common/page/data-page';
import { Facts, FactsComponent, pageLink } from '../../common/page/facts.component';
import { InformativePageComponent } from '../../common/page/informative-page.component';
import { getOptionValue, hasValue } from '../../forms/option-lists.service';
import { disabledUntilSelected, dropdown, Model, row, text } from '../../forms/form-definition';
import { FilteredListPage, ListConfig } from '../filtered-list/filtered-list-page';
import { ListComponent } from '../filtered-list/list.component';
import { RowDirective } from '../filtered-list/row.directive';

/** Page that lists the published fatwas, which are answers to religious questions. The URL can preselect a category. */
@Component({
  selector: 'app-fatwa-archive',
  imports: [FactsComponent, InformativePageComponent, ListComponent, RowDirective],
  template: `
    <app-informative-page title="header.fatwaArchive.label">
      <app-list resetLabel="forms.buttons.clearFilter.label" [page]="this" [filterOpen]="isSelected()">
        <app-facts *appRow="let fatwa of this" headed [record]="fatwa" [facts]="facts" />
      </app-list>
    </app-informative-page>
  `,
})
export class FatwaArchivePage extends FilteredListPage<FatwaArchiveRecord> {
  private readonly client = inject(FatwaArchiveClient);
  private readonly lookups = inject(LookupsClient);
  private readonly commonService = inject(CommonService);
  private readonly route = inject(ActivatedRoute);

  override readonly config: ListConfig<FatwaArchiveRecord> = {
    createFilterFields: () => [
      row([
        dropdown('classification', 'forms.labels.mainCategory', {
          required: false,
          search: true,
          from: () => this.lookups.getFatwaClassificationByType(1),
          onChange: ({ value }) => this.onCategoryChange(getOptionValue(value) as PathValue),
        }),
        dropdown('minorClassification', 'forms.labels.subCategory', {
          required: false,
          search: true,
          ...disabledUntilSelected('classification'),
        }),
        text('wordSearch', 'forms.labels.searchText', { required: false }),
      ]),
    ],
    loadAll: (page, size) => this.client.getAllFatwaArchive(page, size),
    loadFiltered: (filter, page, size) =>
      this.client.filterFridayKhotba({ classification: [], minorClassification: [], ...filter }, page, size),
  };

  readonly facts: Facts<FatwaArchiveRecord> = (fatwa) => [
    ['forms.labels.titleView', pageLink(fatwa.title, '/fatwa-archive/details', fatwa.id)],
    ['forms.labels.fatwaReferenceNumber', fatwa.itemId],
    ['forms.labels.mainCategory', fatwa.classification?.label],
    ['forms.labels.subCategory', fatwa.minorClassification?.label],
  ];

  /** Categories from the URL. They filter the list until the user selects another category or resets the filter. */
  private preselection = getPreselection(this.route.snapshot.queryParams);
  /** Whether the filter is expanded. Initially, this is the case only if the URL contains a category. */
  readonly isSelected = signal(!!this.preselection['classification']);

  private readonly subCategories = this.createLoader((category: PathValue) => {
    const request = this.lookups.getMinorFatwaByMajorClassification(category);
    // Until this API call has succeeded, the subcategory field loads its options when the user opens it.
    this.optionListService.setFieldOptions(this.fields(), 'minorClassification', undefined, () => request);
    return request.pipe(
      skipEmptyResponse(),
      tap((minorClassification) => this.setLoadedOptions({ minorClassification })),
    );
  });

  override loadPageData() {
    const { classification, minorClassification } = this.preselection;
    const isFirstLoad = !this.rows.args();
    const isPreselectionIncomplete = !!minorClassification && !classification;
    // Loads nothing if the URL contains a subcategory without its main category.
    if (isFirstLoad && isPreselectionIncomplete) return;
    super.loadPageData();
    const category = getOptionValue(this.model()['classification']) as PathValue;
    if (hasValue(category)) this.subCategories.load(category);
  }

  protected override getInitialPageAndFilter(): [page: number, filter: Model] {
    return [1, this.preselection];
  }

  override clearFilter() {
    super.clearFilter();
    this.model.set({ ...this.preselection });
  }

  override resetFilter() {
    this.preselection = {};
    this.subCategories.clear();
    super.resetFilter();
  }

  /** Clears the subcategory and loads the subcategories of the selected category. */
  private onCategoryChange(category: PathValue) {
    this.preselection = {};
    this.subCategories.clear();
    this.model.update((model) => ({ ...model, minorClassification: [] }));
    this.setLoadedOptions({ minorClassification: [] });
    if (!hasValue(category)) return;
    // Shows a loading overlay, because the user has just selected a category and now needs its subcategories.
    this.commonService.send(defer(() => this.subCategories.load(category)));
  }
}

function getPreselection({ categoryId, subCategoryId }: Params): Model {
  const preselection: Model = {};
  if (categoryId) preselection['classification'] = new OptionItem({ value: categoryId });
  if (subCategoryId) preselection['minorClassification'] = new OptionItem({ value: subCategoryId });
  return preselection;
}

export const FatwaArchivePageModule: Routes = [
  { path: '', component: FatwaArchivePage },
  {
    path: 'fatwa-details',
    loadChildren: () => import('../fatwa-details/fatwa-details.page').then((page) => page.FatwaDetailsPageModule),
  },
];
