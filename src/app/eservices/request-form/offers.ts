import { inject } from '@angular/core';
import { OptionItem } from '../../api/shared';
import { ChoiceLists, ChoiceListService, isMade, ListSource } from '../../forms/choice-lists.service';
import { chosen, Definition, Model, sourcesOf } from '../../forms/definition';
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
    this.offer(fields, sourcesOf(fields), this.lists);
  }

  /** Calls what a model holds what these records call it, and reads the lists of the choices that none of them names. */
  async name(fields: Definition, model: Model, records: (Model | undefined)[]) {
    const known: ChoiceLists = {};
    const others: Record<string, ListSource> = {};
    for (const [key, source] of Object.entries(sourcesOf(fields))) {
      const names: OptionItem[] = records.flatMap((record) => record?.[key] ?? []).filter(({ label }) => label);
      const list = this.lists[key] ?? names;
      const isNamed = (held: unknown) => list.some(({ value }) => chosen(held, value!));
      const held = [model[key]].flat().filter(isMade);
      if (held.every((choice) => choice.label || isNamed(choice))) known[key] = list;
      else others[key] = source;
    }
    this.offer(fields, sourcesOf(fields), known);
    const lists = await this.page.ask(this.choiceLists.load(others, this.page.request.entityName));
    this.offer(fields, others, lists ?? {});
  }

  private offer(fields: Definition, sources: Record<string, ListSource>, lists: ChoiceLists) {
    this.choiceLists.offer(fields, sources, lists, this.page.request.entityName);
  }
}
