import { Injectable } from '@angular/core';
import { client, code, flag, get, key, plain, plainList, post, record, text } from './core';
import { correct, sendAndRead } from './request-operations';
import { CreateResult, documentMap, option, page, pagedList } from './shared';

/** A plot on offer. */
export class LocatingAPlotOfLandToBuildMasjidRecord extends record({
  id: key(),
  region: option(),
  landNumber: code(),
  totalArea: code(),
  totalAreaInSquare: code(),
  longitudeCoordinates: code(),
  /** The latitude. */
  displayCoordinates: code(),
  /** The land design stands under "landdesign". */
  documents: documentMap(),
  mosqueType: option(),
  mosqueCapacity: code(),
  budgetAllocated: code(),
  theNumberOfFloors: code(),
  estimatedCost: option(),
  arabic: plain(),
}) {}

export class LocatingAPlotOfLandToBuildMasjidPagedList extends record({
  ...pagedList(() => LocatingAPlotOfLandToBuildMasjidRecord),
  searchWord: text(),
}) {}

export class LocatingAPlotOfLandToBuildMasjidRequestDetail extends record({
  id: key(),
  requesterId: key(),
  itemId: key(),
  landnumberId: option(),
  documents: documentMap(),
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
  statusCode: plain(),
  reviewComment: text(),
}) {}

export class LocatingAPlotOfLandToBuildMasjidReviewRequest extends record({
  id: key(),
  requesterId: key(),
  documents: plainList(),
  landnumberId: code(),
}) {}

@Injectable({ providedIn: 'root' })
export class LocatingAPlotOfLandToBuildMasjidClient extends client({
  ...sendAndRead('/locatingaplotoflandtobuildmasjid', LocatingAPlotOfLandToBuildMasjidRequestDetail),
  ...correct('/locatingaplotoflandtobuildmasjid', LocatingAPlotOfLandToBuildMasjidReviewRequest),
  getRequest2: get(
    '/locatingaplotoflandtobuildmasjid/getalllocationofplotentity',
    LocatingAPlotOfLandToBuildMasjidPagedList,
    { optionalQuery: page },
  ),
  filterLocationOfPlotEntity: get(
    '/locatingaplotoflandtobuildmasjid/filterlocationofplotentity',
    LocatingAPlotOfLandToBuildMasjidPagedList,
    {
      optionalQuery: [
        'typeOfMasjid',
        'estimatedCost',
        'regionId',
        'theNumberOfFloors',
        'searchText',
        'pageIndex',
        'pageSize',
      ],
    },
  ),
  getLocationOfPlotEntityById: get(
    '/locatingaplotoflandtobuildmasjid/getlocationofplotentitybyid/{id}',
    LocatingAPlotOfLandToBuildMasjidRecord,
  ),
  createLocatingAPlotOfLandToBuildMasjid: post(
    '/locatingaplotoflandtobuildmasjid/createlocatingaplotoflandtobuildmasjid',
    CreateResult,
  ),
}) {}
