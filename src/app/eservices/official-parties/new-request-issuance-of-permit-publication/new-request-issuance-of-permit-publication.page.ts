import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import {
  RequestIssuanceOfPermitPublicationPrintingClient,
  RequestIssuanceOfPermitPublicationPrintingRequestDetail,
} from '../../../api/request-issuance-of-permit-publication-printing';
import { isOptionSelected, Model } from '../../../forms/form-definition';
import { settings } from '../../../settings';
import { markAsStoredAttachments } from '../../attachment-status';
import { RequestConfig, submittedTitles } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { RowList } from '../../request-form/row-list';
import { RowListComponent } from '../../request-form/row-list.component';
import { articleColumns, definition, OTHER_MATERIAL } from './new-request-issuance-of-permit-publication.definition';

type PrintingPermit = RequestIssuanceOfPermitPublicationPrintingRequestDetail;

const title = 'forms.headers.requestIssuanceOfPermitForPublication';

/** List of the articles that the user wants to print. A new request can have only one article. */
class ArticleList extends RowList {
  /** Returns the first field that the user must fill in before they can add the article, if any. */
  protected override findMissingField(article: Model): string | undefined {
    return super.findMissingField(article) ?? this.findMissingTypeName();
  }

  /** Returns the field for the name of another article type, if the user has selected "Other" and entered no name. */
  private findMissingTypeName(): string | undefined {
    const { authorMaterialType, authorOtherArticleType } = this.page.model();
    const needsTypeName = isOptionSelected(authorMaterialType, OTHER_MATERIAL);
    const isTypeNameMissing = needsTypeName && !authorOtherArticleType?.trim();
    return isTypeNameMissing ? 'authorOtherArticleType' : undefined;
  }
}

/** Page to request a permit to publish or print an Islamic article. */
@Component({
  selector: 'app-new-request-issuance-of-permit-publication',
  imports: [RequestFormComponent, RowListComponent],
  template: '<app-request-form [page]="this"><app-row-list [list]="articleList" /></app-request-form>',
})
export class NewRequestIssuanceOfPermitPublicationPage extends RequestPage<PrintingPermit> {
  private readonly permitClient = inject(RequestIssuanceOfPermitPublicationPrintingClient);

  protected readonly articleList = new ArticleList(this, {
    key: 'scientificArticle',
    titleKey: 'forms.labels.scientificArticle',
    columns: articleColumns,
    validatedFields: [],
    minRows: 1,
    maxRows: 1,
    messages: {
      incomplete: 'forms.validations.fillNessacryFields',
      count: 'forms.validations.fillAtLeastOneItem',
      full: 'forms.validations.addOnlyOneScientificArticle',
      remove: 'forms.notifications.submit.removeScientificArticleMessageDetails',
    },
    deleteStoredRow: (id) => this.permitClient.deleteScientificArticlet(id),
  });

  override readonly config: RequestConfig<PrintingPermit> = {
    service: 'NewRequestForDepartmentPublications',
    entityName: 'qz_rip_publicationorprinting',
    client: this.permitClient,
    termsAndConditions: { audience: '2', group: '3', card: '60' },
    titles: { new: title, ...submittedTitles(`${title}Modify`) },
    omitsPreviousDocuments: true,
    accountMapping: {
      email: 'emailAddress',
      applicant: 'person.fullName',
      mobileNumber: 'person.mobileNumber',
      organization: 'organization.fullName',
      homeNumber: 'person.homeNumber',
    },
    definitions: {
      new: () =>
        definition(this.articleList, () =>
          this.translate.instant('forms.labels.deliverLocation', { link: settings.mainBuilding }),
        ),
    },
  };

  protected override getFormValuesFromStoredRequest(permit: PrintingPermit): Model {
    return { rejectiondocument: this.getStoredFiles(permit, 'rejectiondocument') };
  }

  /**
   * Returns the files of a stored request. Marks them as already submitted, because a correction submits only new
   * files.
   */
  protected override getStoredFiles(permit: PrintingPermit | undefined, documentType: string) {
    return markAsStoredAttachments(super.getStoredFiles(permit, documentType));
  }
}

export const NewRequestIssuanceOfPermitPublicationPageModule: Routes = [
  { path: '', component: NewRequestIssuanceOfPermitPublicationPage },
];
