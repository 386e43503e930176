import { inject, signal } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { Observable, of, tap } from 'rxjs';
import { RequestsClient } from '../../api/requests';
import { TermsAndConditionsComponent } from '../../common/chrome/terms-and-conditions.component';
import { isEmptyMarkup, toMarkup } from '../../common/page/markup';
import { ModalService, swipeToClose } from '../../common/page/modal.service';
import type { RequestConfig } from './request-config';

/** Loads and shows the terms and conditions of a service. */
export class ServiceTerms {
  private readonly client = inject(RequestsClient);
  private readonly modals = inject(ModalService);
  private readonly translate = inject(TranslateService);

  /** Terms and conditions of the service as HTML texts. */
  readonly texts = signal<string[]>([]);

  /** Loads the terms and conditions of a service into `texts`. Some services have none. */
  loadTerms(cataloguePath: RequestConfig['termsAndConditions']): Observable<unknown> {
    if (!cataloguePath) return of(undefined);
    const { audience, group, card } = cataloguePath;
    return this.client.getTermsAndConditions(audience, group, card).pipe(
      tap((terms) => {
        const markups = (terms ?? []).map(toMarkup);
        this.texts.set(markups.filter((markup) => !isEmptyMarkup(markup)));
      }),
    );
  }

  openTermsModal() {
    const title = this.translate.instant('pages.termsConditions.label');
    const terms = this.texts().map((term) => `<li>${term}</li>`);
    return this.modals.open(TermsAndConditionsComponent, title, {
      componentProps: { title, termsAndConsitions: `<ol>${terms.join('')}</ol>` },
      cssClass: 'terms-and-conditions',
      ...swipeToClose,
    });
  }
}
