import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import {
  RequestIssuanceOfPermitPublicationPrintingClient,
  RequestIssuanceOfPermitPublicationPrintingRequestDetail,
} from '../../../api/request-issuance-of-permit-publication-printing';
import { chosen, Model } from '../../../forms/definition';
import { settings } from '../../../settings';
import { RequestDeclaration, sent } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { RowList } from '../../request-form/row-list';
import { RowListComponent } from '../../request-form/row-list.component';
import { article, definition, OTHER_MATERIAL } from './new-request-issuance-of-permit-publication.definition';

type PrintingPermit = RequestIssuanceOfPermitPublicationPrintingRequestDetail;

const title = 'forms.headers.requestIssuanceOfPermitForPublication';

/** The articles of a permit. One can be added; a returned request may bring more. */
class Articles extends RowList {
  /** Another type of article than those on offer is named with it. */
  protected override missing(row: Model): string | undefined {
    const { authorMaterialType, authorOtherArticleType } = this.page.model();
    const isUnnamed = chosen(authorMaterialType, OTHER_MATERIAL) && !authorOtherArticleType?.trim();
    return super.missing(row) ?? (isUnnamed ? 'authorOtherArticleType' : undefined);
  }
}

/** Somebody asks for the permit to publish or print one article. */
@Component({
  selector: 'app-new-request-issuance-of-permit-publication',
  imports: [RequestFormComponent, RowListComponent],
  template: '<app-request-form [page]="this"><app-row-list [list]="articles" /></app-request-form>',
})
export class NewRequestIssuanceOfPermitPublicationPage extends RequestPage<PrintingPermit> {
  private readonly permits = inject(RequestIssuanceOfPermitPublicationPrintingClient);

  protected readonly articles = new Articles(this, {
    key: 'scientificArticle',
    caption: 'forms.labels.scientificArticle',
    cells: article,
    checked: [],
    least: 1,
    most: 1,
    texts: {
      incomplete: 'forms.validations.fillNessacryFields',
      count: 'forms.validations.fillAtLeastOneItem',
      full: 'forms.validations.addOnlyOneScientificArticle',
      remove: 'forms.notifications.submit.removeScientificArticleMessageDetails',
    },
    isNew: (mode) => mode === 'correction',
    delete: (id) => this.permits.deleteScientificArticlet(id),
  });

  override readonly request: RequestDeclaration<PrintingPermit> = {
    service: 'NewRequestForDepartmentPublications',
    entityName: 'qz_rip_publicationorprinting',
    client: this.permits,
    termsAndConditions: { audience: '2', group: '3', card: '60' },
    titles: { new: title, ...sent(`${title}Modify`) },
    onlyNewFiles: true,
    account: {
      email: 'emailAddress',
      applicant: 'person.fullName',
      mobileNumber: 'person.mobileNumber',
      organization: 'organization.fullName',
      homeNumber: 'person.homeNumber',
    },
    definitions: {
      new: () =>
        definition(
          () => this.articles.add(),
          () => this.translate.instant('forms.labels.deliverLocation', { link: settings.mainBuilding }),
        ),
    },
  };

  protected override fromStored(permit: PrintingPermit): Model {
    return { rejectiondocument: this.filesOf(permit, 'rejectiondocument') };
  }

  /** The files of a returned request stay with it: its correction sends only new ones. */
  protected override filesOf(permit: PrintingPermit | undefined, kind: string) {
    return super.filesOf(permit, kind).map((entry) => ({ ...entry, uploaded: true }));
  }

  /** A missing article is told first, whatever else is missing. */
  protected override firstObjection(): string | undefined {
    return this.articles.objection();
  }
}

export const NewRequestIssuanceOfPermitPublicationPageModule: Routes = [
  { path: '', component: NewRequestIssuanceOfPermitPublicationPage },
];
