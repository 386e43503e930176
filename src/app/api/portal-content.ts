import { Injectable } from '@angular/core';
import { client, get, id, list, plain, plainList, record, text } from './core';

/** A slide of the banner on the home page. */
export class PortalContentBannerItem extends record({
  contentId: id(),
  content: text(),
  contentType: plain(),
  itemId: plain(),
  imageTitle: text(),
  /** The path of the image. It is relative to the root URL of the API. */
  imageUrl: text(),
}) {}

export class PortalContentCopyRightsItem extends record({ id: id(), description: text(), title: text() }) {}

export class PortalContentPolicyItem extends record({ title: text(), descriptions: plainList() }) {}

@Injectable({ providedIn: 'root' })
export class PortalContentClient extends client({
  getBannerContent: get('/portalcontent/bannercontent', list(PortalContentBannerItem)),
  getCopyRightsContent: get('/portalcontent/copyrights/all', list(PortalContentCopyRightsItem)),
  getPolicyContent: get('/portalcontent/privacypolicy/all', list(PortalContentPolicyItem)),
}) {}
