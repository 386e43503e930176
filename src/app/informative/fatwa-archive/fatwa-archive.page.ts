import { Component, inject, signal } from '@angular/core';
import { ActivatedRoute, Params, Routes } from '@angular/router';
import { Observable, tap } from 'rxjs';
import { PathValue } from '../../api/core';
import { FatwaArchiveClient, FatwaArchiveRecord } from '../../api/fatwa-archive';
import { LookupsClient } from '../../api/lookups';
import { OptionItem } from '../../api/shared';
import { CommonService } from '../../common/common.service';
import { answered } from '../../common/page/data-page';
import { Facts, FactsComponent, linkTo } from '../../common/page/facts.component';
import { InformativePageComponent } from '../../common/page/informative-page.component';
import { isMade, valueOf } from '../../forms/choice-lists.service';
import { after, Model, pickList, row, text } from '../../forms/definition';
import { FilteredListPage, ListDeclaration } from '../filtered-list/filtered-list-page';
import { ListComponent } from '../filtered-list/list.component';
import { RowDirective } from '../filtered-list/row.directive';

/** The fatwas that the department has published. Its address may name a classification, which then is chosen already. */
@Component({
  selector: 'app-fatwa-archive',
  imports: [FactsComponent, InformativePageComponent, ListComponent, RowDirective],
  template: `
    <app-informative-page title="header.fatwaArchive.label">
      <app-list resetLabel="forms.buttons.clearFilter.label" [page]="this" [filterOpen]="isSelected()">
        <app-facts *appRow="let fatwa of this" headed [of]="fatwa" [facts]="facts" />
      </app-list>
    </app-informative-page>
  `,
})
export class FatwaArchivePage extends FilteredListPage<FatwaArchiveRecord> {
  private readonly client = inject(FatwaArchiveClient);
  private readonly lookups = inject(LookupsClient);
  private readonly commonService = inject(CommonService);
  private readonly route = inject(ActivatedRoute);

  override readonly list: ListDeclaration<FatwaArchiveRecord> = {
    filter: () => [
      row([
        pickList('classification', 'forms.labels.mainCategory', {
          required: false,
          search: true,
          from: () => this.lookups.getFatwaClassificationByType(1),
          onChange: ({ value }) => this.chooseCategory(valueOf(value) as PathValue),
        }),
        pickList('minorClassification', 'forms.labels.subCategory', {
          required: false,
          search: true,
          ...after('classification'),
        }),
        text('wordSearch', 'forms.labels.searchText', { required: false }),
      ]),
    ],
    all: (page, size) => this.client.getAllFatwaArchive(page, size),
    search: (filter, page, size) =>
      this.client.filterFridayKhotba({ classification: [], minorClassification: [], ...filter }, page, size),
  };

  readonly facts: Facts<FatwaArchiveRecord> = (fatwa) => [
    ['forms.labels.titleView', linkTo(fatwa.title, '/fatwa-archive/details', fatwa.id)],
    ['forms.labels.fatwaReferenceNumber', fatwa.itemId],
    ['forms.labels.mainCategory', fatwa.classification?.label],
    ['forms.labels.subCategory', fatwa.minorClassification?.label],
  ];

  /** The classification in the address: the list goes by it until another one is chosen or the filter is emptied. */
  private preselection = preselected(this.route.snapshot.queryParams);
  /** Opens the filter. */
  readonly isSelected = signal(!!this.preselection['classification']);

  private readonly subCategories = this.loads(
    (question: Observable<OptionItem[] | null>) => {
      // whoever opens the field before they have come, or after none have come, asks anew
      this.choiceLists.offerOne(this.fields(), 'minorClassification', undefined, () => question);
      return question.pipe(
        answered(),
        tap((minorClassification) => this.offer({ minorClassification })),
      );
    },
    () => this.commonService.tellFailure(),
  );

  override load() {
    const { classification, minorClassification } = this.preselection;
    // a sub-classification alone names nothing
    if (minorClassification && !classification && !this.rows.newest) return;
    super.load();
    const category = valueOf(this.model()['classification']) as PathValue;
    if (isMade(category)) this.subCategories.ask(this.lookups.getMinorFatwaByMajorClassification(category));
  }

  protected override beginning(): [page: number, filter: Model] {
    return [1, this.preselection];
  }

  override clear() {
    super.clear();
    this.model.set({ ...this.preselection });
  }

  override resetFilter() {
    this.preselection = {};
    this.subCategories.stop();
    super.resetFilter();
  }

  private chooseCategory(category: PathValue) {
    this.preselection = {};
    this.subCategories.stop();
    this.model.update((model) => ({ ...model, minorClassification: [] }));
    this.offer({ minorClassification: [] });
    // who has just chosen the category waits for them
    if (isMade(category))
      this.subCategories.ask(this.commonService.covered(this.lookups.getMinorFatwaByMajorClassification(category)));
  }
}

const preselected = ({ categoryId, subCategoryId }: Params): Model => ({
  ...(categoryId && { classification: new OptionItem({ value: categoryId }) }),
  ...(subCategoryId && { minorClassification: new OptionItem({ value: subCategoryId }) }),
});

export const FatwaArchivePageModule: Routes = [
  { path: '', component: FatwaArchivePage },
  {
    path: 'fatwa-details',
    loadChildren: () => import('../fatwa-details/fatwa-details.page').then((page) => page.FatwaDetailsPageModule),
  },
];
