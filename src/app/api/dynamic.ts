import { Injectable } from '@angular/core';
import { client, date, flag, get, id, list, record, text } from './core';
import { documentMap, option } from './shared';

/** The period in which the app shows its Ramadan section. */
export class DynamicResult extends record({
  id: id(),
  fromDate: date(),
  toDate: date(),
  publish: flag(),
}) {}

export class DynamicSponsorItem extends record({
  id: id(),
  sponsorName: text(),
  /** The category of the sponsor: 266990000 is official, 266990001 is platinum, 266990002 is strategic and media. */
  category: option(),
  /** The documents of the sponsor, by document type. The logo has the type "sponsorlogo". */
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

/** API client for the pages, sponsors and links of the Ramadan section. */
@Injectable({ providedIn: 'root' })
export class DynamicClient extends client({
  getRamadanPublish: get('/ramadandynamic/getramadanpublish', DynamicResult),
  getRamadanSponsors: get('/ramadandynamic/getramadansponsors', list(DynamicSponsorItem)),
  getRamadanSponsorsByCategory: get('/ramadandynamic/getramadansponsorsbycategory', list(DynamicSponsorItem), {
    query: ['category'],
  }),
  /** Loads the three text pages of the Ramadan section: about, prayer times and Quran readers. */
  getRamadanPages: get('/ramadandynamic/getramadanpages', list(DynamicPageItem)),
  getRamadanQuickLinks: get('/ramadandynamic/getramadanquicklinks', list(DynamicQuickLinkItem)),
}) {}
