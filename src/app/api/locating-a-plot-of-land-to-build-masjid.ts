/*
 * Covers two subjects under one path prefix: the catalogue of plots that can be browsed, and the
 * requests that donors make for a plot. Catalogue calls return a single plot or a page of plots,
 * and the request calls use the detail and correction records. A request points to its plot
 * through landnumberId.
 */
import { Injectable } from '@angular/core';
import { client, code, flag, get, id, plain, plainList, post, record, text } from './core';
import { correctionOperation, requestOperations } from './request-operations';
import { CreateResult, documentMap, option, pagedListProperties, pageQuery } from './shared';

/** A plot of land on which a donor can build a mosque. */
export class LocatingAPlotOfLandToBuildMasjidRecord extends record({
  id: id(),
  region: option(),
  landNumber: code(),
  totalArea: code(),
  totalAreaInSquare: code(),
  longitudeCoordinates: code(),
  /** The latitude of the plot. The name of this API field is misleading. */
  displayCoordinates: code(),
  /** The documents of the plot, by document type. The site plan has the type "landdesign". */
  documents: documentMap(),
  mosqueType: option(),
  mosqueCapacity: code(),
  budgetAllocated: code(),
  theNumberOfFloors: code(),
  estimatedCost: option(),
  arabic: plain(),
}) {}

/**
 * Both list operations of the client return this page type. The plot record is passed as a
 * function, so it is looked up when the function runs and not while this call is evaluated.
 */
export class LocatingAPlotOfLandToBuildMasjidPagedList extends record({
  ...pagedListProperties(() => LocatingAPlotOfLandToBuildMasjidRecord),
  searchWord: text(),
}) {}

/**
 * Holds the state of a request and a reference to the plot, not the data of the plot itself; area,
 * coordinates and cost are in the plot record.
 */
export class LocatingAPlotOfLandToBuildMasjidRequestDetail extends record({
  id: id(),
  requesterId: id(),
  itemId: id(),
  landnumberId: option(),
  documents: documentMap(),
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
  statusCode: plain(),
  reviewComment: text(),
}) {}

/**
 * Sends landnumberId as code() and the documents as a plain list, whereas the details have an
 * option() and a documentMap(). Values taken from the details need converting first.
 */
export class LocatingAPlotOfLandToBuildMasjidReviewRequest extends record({
  id: id(),
  requesterId: id(),
  documents: plainList(),
  landnumberId: code(),
}) {}

/**
 * The filter operation names pageIndex and pageSize itself, since its optionalQuery list is
 * written out instead of using pageQuery. A change to pageQuery therefore affects getRequest2 but
 * not the filter.
 */
@Injectable({ providedIn: 'root' })
export class LocatingAPlotOfLandToBuildMasjidClient extends client({
  ...requestOperations('/locatingaplotoflandtobuildmasjid', LocatingAPlotOfLandToBuildMasjidRequestDetail),
  ...correctionOperation('/locatingaplotoflandtobuildmasjid', LocatingAPlotOfLandToBuildMasjidReviewRequest),
  getRequest2: get(
    '/locatingaplotoflandtobuildmasjid/getalllocationofplotentity',
    LocatingAPlotOfLandToBuildMasjidPagedList,
    { optionalQuery: pageQuery },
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
