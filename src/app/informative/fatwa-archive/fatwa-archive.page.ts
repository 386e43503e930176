import { Component, ElementRef, inject, signal } from '@angular/core';
import { ActivatedRoute, Router, Routes } from '@angular/router';
import { defer } from 'rxjs';
import { PathValue } from '../../api/core';
import { FatwaArchiveClient, FatwaArchiveRecord } from '../../api/fatwa-archive';
import { LookupsClient } from '../../api/lookups';
import { OptionItem } from '../../api/shared';
import { CommonService } from '../../common/common.service';
import { withRequestedPage } from '../../common/page/data-page';
import { Facts, FactsComponent, pageLink } from '../../common/page/facts.component';
import { InformativePageComponent } from '../../common/page/informative-page.component';
import { getOptionValue, hasValue } from '../../forms/option-lists.service';
import { disabledUntilSelected, dropdown, row, text } from '../../forms/form-definition';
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
  private readonly route = inject(ActivatedRoute);
  private readonly router = inject(Router);
  private readonly lookups = inject(LookupsClient);
  private readonly commonService = inject(CommonService);

  /** Subcategories of the selected category. */
  private readonly subCategories = this.createLoader((category: PathValue) =>
    this.lookups.getMinorFatwaByMajorClassification(category),
  );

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
          options: this.subCategories.value() ?? [],
          ...disabledUntilSelected('classification'),
        }),
        text('wordSearch', 'forms.labels.searchText', { required: false }),
      ]),
    ],
    loadAll: (pageIndex, size) =>
      this.client.getAllFatwaArchive(pageIndex, size).pipe(withRequestedPage({ pageIndex })),
    loadFiltered: (filter, page, size) =>
      this.client.filterFridayKhotba({ classification: [], minorClassification: [], ...filter }, page, size),
  };

  readonly facts: Facts<FatwaArchiveRecord> = (fatwa) => [
    ['forms.labels.titleView', pageLink(fatwa.title, '/fatwa-archive/details', fatwa.id)],
    ['forms.labels.fatwaReferenceNumber', fatwa.itemId],
    ['forms.labels.mainCategory', fatwa.classification?.label],
    ['forms.labels.subCategory', fatwa.minorClassification?.label],
  ];

  /** Whether the user has opened the page with a link to a category. The filter is then expanded. */
  readonly isSelected = signal(false);
  private latestCategoryUrl?: string;
  private readonly element: HTMLElement = inject(ElementRef).nativeElement;

  override ionViewWillEnter() {
    this.selectCategoryOfUrl();
    super.ionViewWillEnter();
  }

  /**
   * Fills in the filter if the user has opened the page with a link to a category. Keeps the filter if they navigate back
   * to the page, because they can have changed it.
   */
  private selectCategoryOfUrl() {
    const { categoryId, subCategoryId } = this.route.snapshot.queryParams;
    const hasNavigatedBack = this.router.lastSuccessfulNavigation()?.trigger === 'popstate';
    const isReturning = hasNavigatedBack && this.router.url === this.latestCategoryUrl;
    if (!categoryId || isReturning) return;
    this.latestCategoryUrl = this.router.url;
    // Expands the filter.
    this.isSelected.set(true);
    // The page can still show the list of another category, and the user can have scrolled down.
    this.rows.clear();
    this.element.querySelector('ion-content')?.scrollToTop();
    // The back office calls a category "classification".
    this.model.set({
      classification: new OptionItem({ value: categoryId }),
      minorClassification: subCategoryId && new OptionItem({ value: subCategoryId }),
    });
  }

  override loadPageData() {
    super.loadPageData();
    const category = getOptionValue(this.model()['classification']) as PathValue;
    if (hasValue(category)) this.subCategories.load(category);
  }

  /** Loads the subcategories of the category that the user has selected, because each category has its own. */
  private async onCategoryChange(category: PathValue) {
    this.model.update((model) => ({ ...model, minorClassification: [] }));
    this.subCategories.clear();
    if (!hasValue(category)) return;
    // send() shows the loading overlay until the API call has ended. The result is in `subCategories`.
    await this.commonService.send(defer(() => this.subCategories.load(category)));
    const isLoaded = this.subCategories.state() === 'loaded';
    if (isLoaded) return;
    this.commonService.showGenericError();
    // Deselects the category, so that the user can select it again.
    this.model.update((model) => ({ ...model, classification: [] }));
  }
}

export const FatwaArchivePageModule: Routes = [
  { path: '', component: FatwaArchivePage },
  {
    path: 'fatwa-details',
    loadChildren: () => import('../fatwa-details/fatwa-details.page').then((page) => page.FatwaDetailsPageModule),
  },
];
