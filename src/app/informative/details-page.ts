import { Directive, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { Observable } from 'rxjs';
import { DataPage } from '../common/page/data-page';

/** Base class of the details pages. Each shows one record, whose ID is in the URL. */
@Directive()
export abstract class DetailsPage<T> extends DataPage {
  readonly id: string = inject(ActivatedRoute).snapshot.params['id'];
  readonly pageContent = this.createLoader(() => this.loadRecord(this.id));

  protected abstract loadRecord(recordId: string): Observable<T | null>;

  protected loadPageData() {
    this.pageContent.load();
  }
}
