import { TranslateService } from '@ngx-translate/core';

/**
 * Returns the translation key of the page title for a target group, such as individuals. Unknown target groups get a
 * general title.
 */
export function getAudienceTitle(translate: TranslateService, audience: string | null): string {
  const key = `header.services.s${audience}.label`;
  return translate.instant(key) === key ? 'header.eServices.label' : key;
}
