import { inject } from '@angular/core';
import { ChoiceLists, ChoiceListService } from '../../forms/choice-lists.service';
import { Definition, sourcesOf } from '../../forms/definition';
import type { FormPage } from './form-page';

/** The choices that a request page offers in its form. */
export class Offers {
  private readonly choiceLists = inject(ChoiceListService);
  /** The lists that have been read, by the keys of their fields. */
  lists: ChoiceLists = {};
  /** Ends with the newest lists. */
  ready?: Promise<void>;

  /** The lists that the form has asked for. */
  private asked: string[] = [];

  constructor(private readonly page: FormPage) {}

  /** Whether a list is on its way, or could not be read. */
  get isOpen(): boolean {
    return this.asked.some((key) => !this.lists[key]);
  }

  complete(): Promise<void> {
    return this.page.refreshLists();
  }

  /** Reads them anew. What was asked for in an earlier language is dropped. */
  read(fields: Definition): Promise<void> {
    const { entityName, lists: others } = this.page.request;
    const sources = { ...sourcesOf(fields), ...others };
    this.asked = Object.keys(sources);
    const reading: Promise<void> = this.page.ask(this.choiceLists.load(sources, entityName)).then((lists) => {
      if (this.ready !== reading) return this.ready;
      this.lists = { ...this.lists, ...lists };
      return undefined;
    });
    return (this.ready = reading);
  }

  /** Gives the fields what has been read for them. */
  fill(fields: Definition) {
    this.choiceLists.offer(fields, sourcesOf(fields), this.lists, this.page.request.entityName);
  }
}
