import { Injectable } from '@angular/core';
import { client, date, flag, get, id, list, record, text } from './core';
import { documentMap, option } from './shared';

/** Period in which the Ramadan section of the app is visible. */
export class DynamicResult extends record({
  id: id(),
  fromDate: date(),
  toDate: date(),
  publish: flag(),
}) {}

export class DynamicSponsorItem extends record({
  id: id(),
  sponsorName: text(),
  /** Sponsor category: 266990000 is official, 266990001 is platinum, 266990002 is strategic and media. */
  category: option(),
  /** The key "sponsorlogo" contains the logo. */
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

/** API client for the content of the Ramadan section: pages, sponsors and links. */
@Injectable({ providedIn: 'root' })
export class DynamicClient extends client({
  getRamadanPublish: get('/ramadandynamic/getramadanpublish', DynamicResult),
  getRamadanSponsors: get('/ramadandynamic/getramadansponsors', list(DynamicSponsorItem)),
  getRamadanSponsorsByCategory: get('/ramadandynamic/getramadansponsorsbycategory', list(DynamicSponsorItem), {
    query: ['category'],
  }),
  /** Returns the about page, the prayer times page and the readers page, in this order. */
  getRamadanPages: get('/ramadandynamic/getramadanpages', list(DynamicPageItem)),
  getRamadanQuickLinks: get('/ramadandynamic/getramadanquicklinks', list(DynamicQuickLinkItem)),
}) {}
