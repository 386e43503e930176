import { inject } from '@angular/core';
import { OptionLists, OptionListService } from '../../forms/option-lists.service';
import { FormDefinition, getOptionSources } from '../../forms/form-definition';
import type { FormPage } from './form-page';

/** Loads the options for the select fields of a request page. */
export class OptionsLoader {
  private readonly optionListService = inject(OptionListService);
  /** Loaded options of the form fields. The keys are the field keys. */
  optionLists: OptionLists = {};
  /** Resolves when the latest API calls for options have finished. */
  whenLoaded?: Promise<void>;

  /** Keys of the form fields for which the latest API calls load options. */
  private requestedKeys: string[] = [];

  constructor(private readonly page: FormPage) {}

  /** Is `failed` if the options of at least one field are missing. */
  readonly state = () => (this.requestedKeys.some((key) => !this.optionLists[key]) ? 'failed' : 'loaded');

  reload(): Promise<void> {
    return this.page.reloadOptionLists();
  }

  /**
   * Loads the options of all form fields. Ignores responses of earlier calls, because they can be in the previous
   * language.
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

  /** Shows the loaded options in the form fields. */
  setFieldOptions(fields: FormDefinition) {
    this.optionListService.setOptionsOfFields(
      fields,
      getOptionSources(fields),
      this.optionLists,
      this.page.config.entityName,
    );
  }
}
