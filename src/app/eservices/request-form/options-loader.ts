import { inject } from '@angular/core';
import { OptionLists, OptionListService } from '../../forms/option-lists.service';
import { FormDefinition, getOptionSources } from '../../forms/form-definition';
import type { FormPage } from './form-page';

/** Loads the options for the fields of a request page. */
export class OptionsLoader {
  private readonly optionListService = inject(OptionListService);
  /** Loaded options by field key. */
  optionLists: OptionLists = {};
  /** Resolves when the latest options are loaded. */
  whenLoaded?: Promise<void>;

  /** Keys of the fields whose options the latest call loads. */
  private requestedKeys: string[] = [];

  constructor(private readonly page: FormPage) {}

  /** Whether some options are still loading or have failed to load. */
  get isPending(): boolean {
    return this.requestedKeys.some((key) => !this.optionLists[key]);
  }

  settleWithRetry(): Promise<void> {
    return this.page.reloadOptionLists();
  }

  /**
   * Loads the options of all fields. Responses of earlier calls are ignored, because they can be in another language.
   */
  loadFieldOptions(fields: FormDefinition): Promise<void> {
    const { entityName, extraOptionLists } = this.page.config;
    const sources = { ...getOptionSources(fields), ...extraOptionLists };
    this.requestedKeys = Object.keys(sources);
    const optionsCall = this.optionListService.loadOptions(sources, entityName);
    const thisLoad: Promise<void> = this.page.firstValueUntilLeave(optionsCall).then((lists) => {
      const isStale = this.whenLoaded !== thisLoad;
      if (isStale) return this.whenLoaded;
      this.optionLists = { ...this.optionLists, ...lists };
      return undefined;
    });
    this.whenLoaded = thisLoad;
    return thisLoad;
  }

  /** Sets the loaded options in the fields. */
  setFieldOptions(fields: FormDefinition) {
    this.optionListService.setOptions(fields, getOptionSources(fields), this.optionLists, this.page.config.entityName);
  }
}
