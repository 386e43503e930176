import { inject } from '@angular/core';
import { OptionLists, OptionListService } from '../../forms/option-lists.service';
import { FormDefinition, getOptionSources } from '../../forms/form-definition';
import type { FormPage } from './form-page';

/** The choices that a request page offers in its form. */
export class OptionsLoader {
  private readonly optionListService = inject(OptionListService);
  /** The lists that have been read, by the keys of their fields. */
  lists: OptionLists = {};
  /** Ends with the newest lists. */
  whenLoaded?: Promise<void>;

  /** The lists that the form has asked for. */
  private requestedKeys: string[] = [];

  constructor(private readonly page: FormPage) {}

  /** Whether a list is on its way, or could not be read. */
  get isPending(): boolean {
    return this.requestedKeys.some((key) => !this.lists[key]);
  }

  settleWithRetry(): Promise<void> {
    return this.page.reloadOptionLists();
  }

  /** Loads the options of all fields. Responses of earlier loads are ignored, because they may be in another language. */
  load(fields: FormDefinition): Promise<void> {
    const { entityName, extraOptionLists } = this.page.config;
    const sources = { ...getOptionSources(fields), ...extraOptionLists };
    this.requestedKeys = Object.keys(sources);
    const optionsCall = this.optionListService.loadOptions(sources, entityName);
    const thisLoad: Promise<void> = this.page.firstValueUntilLeave(optionsCall).then((lists) => {
      const isStale = this.whenLoaded !== thisLoad;
      if (isStale) return this.whenLoaded;
      this.lists = { ...this.lists, ...lists };
      return undefined;
    });
    this.whenLoaded = thisLoad;
    return thisLoad;
  }

  /** Gives the fields what has been read for them. */
  applyTo(fields: FormDefinition) {
    this.optionListService.setOptions(fields, getOptionSources(fields), this.lists, this.page.config.entityName);
  }
}
