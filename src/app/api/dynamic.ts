import { Injectable } from '@angular/core';
import { client, date, flag, get, id, list, record, text } from './core';
import { documentMap, option } from './shared';

/** Whether the Ramadan companion is published, and when. */
export class DynamicResult extends record({
  id: id(),
  fromDate: date(),
  toDate: date(),
  publish: flag(),
}) {}

export class DynamicSponsorItem extends record({
  id: id(),
  sponsorName: text(),
  /** 266990000 official, 266990001 platinum, 266990002 strategic and media. */
  category: option(),
  /** The logo stands under "sponsorlogo". */
  documents: documentMap(),
}) {}

export class DynamicPageItem extends record({
  id: id(),
  pageName: text(),
  type: option(),
  pageDetails: text(),
  documents: documentMap(),
}) {}

export class DynamicQuickLinkItem extends record({
  id: id(),
  linkTitle: text(),
  url: text(),
  documents: documentMap(),
}) {}

/** The contents of the Ramadan companion. */
@Injectable({ providedIn: 'root' })
export class DynamicClient extends client({
  getRamadanPublish: get('/ramadandynamic/getramadanpublish', DynamicResult),
  getRamadanSponsors: get('/ramadandynamic/getramadansponsors', list(DynamicSponsorItem)),
  getRamadanSponsorsByCategory: get('/ramadandynamic/getramadansponsorsbycategory', list(DynamicSponsorItem), {
    query: ['category'],
  }),
  /** The about page, the prayer-time page and the readers page, in this order. */
  getRamadanPages: get('/ramadandynamic/getramadanpages', list(DynamicPageItem)),
  getRamadanQuickLinks: get('/ramadandynamic/getramadanquicklinks', list(DynamicQuickLinkItem)),
}) {}
