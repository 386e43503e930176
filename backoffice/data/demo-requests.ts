/*
 * Fills the stores of the back office with demo data. `addDemoRequests` first stores the shared
 * documents, then creates documents and requests for each service, and finally sorts the requests.
 * Each request passes through `addDemoRequest`, which puts an approved permit before a
 * cancellation, and `addRequestInState`, which creates the request and then moves it to its state.
 */
import { settings } from '../../src/app/settings';
import { createPdf, type DocumentStore } from '../documents';
import type { BackOffice } from '../back-office';
import {
  cancellationReasonNames,
  statusCodes,
  type RequestState,
  type RequestStore,
  type Service,
  type StoredRequest,
} from '../requests';
import { createStableId, DAY, t } from '../text';
import { getDocumentTypeRecord, getInitialDocumentTypes, hasExpiryDate } from './document-types';
import { publishedFiles } from './published-files';
import { landDesignDocument } from './offers';
import { services } from './services';

const correctionComment = t(
  'يرجى إرفاق نسخة أوضح من المستند:\n1- بالألوان\n2- يظهر فيها الرقم كاملاً: 784-1985-1234567-1\nللاستفسار 04-321-0000 / 800-83566',
  'Please attach a clearer copy of the document:\n1. in colour\n2. with the whole number: 784-1985-1234567-1\nQuestions: 04-321-0000 / 800-83566',
);
const submittedStates = Object.keys(statusCodes) as (keyof typeof statusCodes)[];
const allStates: RequestState[] = [...submittedStates, 'cancelled', 'renewed', 'expired'];

/**
 * The key is the service object itself, so a lookup succeeds only with the same object that was
 * used to fill the map. A service without an entry gets empty values.
 */
type SampleValues = Map<Service, Record<string, unknown>>;

/**
 * Gives each of the cancellation reason fields the same text, whatever their number.
 */
const cancellationValues = {
  actionNeeded: '3',
  ...Object.fromEntries(cancellationReasonNames.map((name) => [name, 'لم تعد الحاجة إلى التصريح قائمة.'])),
};

/** The IDs of a passport and a CV, which all board members in the demo data share. */
export const boardMemberDocuments = ['passportcopy', 'cv'].map((kind) => createStableId('document', kind));

/** Adds demo requests to the back office: one in every state for each service, and some for the demo accounts. */
export function addDemoRequests(backOffice: BackOffice, sampleValues: SampleValues) {
  const { requestStore, documentStore, demoAccounts } = backOffice;
  addSharedDocuments(documentStore);
  Object.values<Service>(services).forEach((service, serviceIndex) => {
    // These documents are created once for each service, and all its demo requests refer to the
    // same IDs.
    const documents = getInitialDocumentTypes(service.entity).map((type) => addDocument(documentStore, type));
    const addRequest = (state: RequestState, properties: Partial<StoredRequest>) =>
      addDemoRequest(requestStore, sampleValues, service, state, { documents, ...properties });

    for (const state of allStates) {
      // The number is made of the code and the state, so it is the same at each start and the
      // request can be found by it.
      const number = `${service.code}-${state.toUpperCase()}`;
      addRequest(state, { id: createStableId('request', number), number, permitNumber: number });
    }
    // Creates requests with different states and dates for the demo accounts.
    service.applicants.forEach((accountName, applicantIndex) => {
      // Spreads the dates: service index 2 and applicant index 1 give 2 * 3 + 1 + 1 = 8 days ago.
      // The final 1 keeps each date in the past.
      const daysAgo = serviceIndex * 3 + applicantIndex + 1;
      const submittedAt = new Date(Date.now() - daysAgo * DAY);
      const state = submittedStates[(serviceIndex + applicantIndex) % submittedStates.length];
      addRequest(state, { submittedAt, owner: demoAccounts[accountName] });
    });
  });
  // Sorts the store's own array in place, newest first. This must follow the loops, or later
  // requests would stand at the end.
  requestStore.all.sort((one, other) => other.submittedAt.getTime() - one.submittedAt.getTime());
}

function addSharedDocuments(documentStore: DocumentStore) {
  addDocument(documentStore, 'passportcopy', boardMemberDocuments[0]);
  addDocument(documentStore, 'cv', boardMemberDocuments[1]);
  // The published files keep their own IDs, which are the keys of the map.
  publishedFiles.forEach((file, id) => documentStore.addDocument(file, id));
  addDocument(documentStore, 'landdesign', landDesignDocument);
  addDocument(documentStore, 'otherdocument', settings.tentTemplateDocument);
}

/** Stores a PDF with a document type, for example "passportcopy", and returns the document ID. */
function addDocument(documentStore: DocumentStore, type: string, id?: string): string {
  const name = getDocumentTypeRecord(type).documentConfigurationName.en;
  // Only types with an expiry date get one, a year from now, so these documents are still valid
  // when the demo starts.
  const expDate = hasExpiryDate(type) ? new Date(Date.now() + 365 * DAY).toISOString() : undefined;
  return documentStore.addDocument({ fileName: `${name}.pdf`, content: createPdf(name), type, expDate }, id).id;
}

/**
 * Adds a demo request in the given state. For a cancellation, also adds the approved request whose permit it cancels.
 */
function addDemoRequest(
  requestStore: RequestStore,
  sampleValues: SampleValues,
  service: Service,
  state: RequestState,
  properties: Partial<StoredRequest>,
) {
  const values = sampleValues.get(service) ?? {};
  if (!service.cancelsPermitsOf) {
    addRequestInState(requestStore, service, values, state, properties);
    return;
  }
  // The permit number goes to the permit and not to the cancellation. The other properties, such
  // as the owner and the date, stay with the cancellation.
  const { permitNumber, ...propertiesOfCancellation } = properties;
  const permitService = (services as Record<string, Service>)[service.cancelsPermitsOf];
  const permitValues = sampleValues.get(permitService) ?? {};
  const permit = addRequestInState(requestStore, permitService, permitValues, 'approved', {
    permitNumber,
    documents: properties.documents,
  });
  // The cancellation values come last, so they replace sample values of the same name. The permit
  // must exist first, because `mainRequest` refers to it.
  addRequestInState(requestStore, service, { ...values, ...cancellationValues }, state, {
    mainRequest: permit,
    ...propertiesOfCancellation,
  });
}

function addRequestInState(
  requestStore: RequestStore,
  service: Service,
  values: Record<string, unknown>,
  state: RequestState,
  properties: Partial<StoredRequest>,
): StoredRequest {
  const request = requestStore.createRequest(service, values, undefined, properties);
  // Only a returned request gets a comment, which tells the applicant what to correct.
  const comment = state === 'returned' ? correctionComment : undefined;
  requestStore.changeRequestState(request, state, comment);
  return request;
}
