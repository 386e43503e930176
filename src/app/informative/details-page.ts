import { Directive, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { Observable } from 'rxjs';
import { DataPage } from '../common/page/data-page';

/** A page about the one record that its address names. */
@Directive()
export abstract class DetailsPage<T> extends DataPage {
  readonly id: string = inject(ActivatedRoute).snapshot.params['id'];
  readonly pageContent = this.loads(() => this.read(this.id));

  protected abstract read(id: string): Observable<T | null>;

  protected load() {
    this.pageContent.ask();
  }
}
