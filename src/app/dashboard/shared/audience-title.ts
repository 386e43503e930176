import { TranslateService } from '@ngx-translate/core';

/** The key of an audience's title. One that the department has added since is called as all of them are. */
export function getAudienceTitle(translate: TranslateService, audience: string | null): string {
  const key = `header.services.s${audience}.label`;
  return translate.instant(key) === key ? 'header.eServices.label' : key;
}
