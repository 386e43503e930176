import { TranslateService } from '@ngx-translate/core';

/** Returns the translation key for the title of an audience, or of a general title if the audience is unknown. */
export function getAudienceTitle(translate: TranslateService, audience: string | null): string {
  const key = `header.services.s${audience}.label`;
  return translate.instant(key) === key ? 'header.eServices.label' : key;
}
