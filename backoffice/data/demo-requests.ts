import { settings } from '../../src/app/settings';
import { createPdf } from '../documents';
import type { BackOffice } from '../back-office';
import { cancellationReasonNames, statusCodes, type Service, type State, type StoredRequest } from '../requests';
import { createStableId, t } from '../text';
import { getDocumentTypeRecord, getInitialDocumentTypes } from './document-types';
import { publishedFiles } from './published-files';
import { landDesignDocument } from './offers';
import { services } from './services';

const correctionComment = t(
  'يرجى إرفاق نسخة أوضح من المستند:\n1- بالألوان\n2- يظهر فيها الرقم كاملاً: 784-1985-1234567-1\nللاستفسار 04-321-0000 / 800-83566',
  'Please attach a clearer copy of the document:\n1. in colour\n2. with the whole number: 784-1985-1234567-1\nQuestions: 04-321-0000 / 800-83566',
);
const allStates: State[] = [
  ...(Object.keys(statusCodes) as (keyof typeof statusCodes)[]),
  'cancelled',
  'renewed',
  'expired',
];

const cancellationValues = {
  actionNeeded: '3',
  ...Object.fromEntries(cancellationReasonNames.map((name) => [name, 'لم تعد الحاجة إلى التصريح قائمة.'])),
};

/** The passport and the CV that the members of the known boards share. */
export const boardMemberDocuments = ['passportcopy', 'cv'].map((kind) => createStableId('document', kind));

/**
 * What an office has on file when it opens: of every service a known request in each state, and on the dashboards of the
 * demo accounts a mixture of them. `samples` holds what the requests say.
 */
export function addDemoRequests(
  { requestStore, documentStore, demoAccounts }: BackOffice,
  samples: Map<Service, Record<string, unknown>>,
) {
  const addDocument = (kind: string, id?: string) => {
    const name = getDocumentTypeRecord(kind).documentConfigurationName.en;
    const expDate = /passport|commercial/.test(kind) ? new Date(Date.now() + 365 * 86400000).toISOString() : undefined;
    return documentStore.add({ fileName: `${name}.pdf`, content: createPdf(name), type: kind, expDate }, id).id;
  };
  ['passportcopy', 'cv'].forEach((kind, index) => addDocument(kind, boardMemberDocuments[index]));
  publishedFiles.forEach((one, id) => documentStore.add(one, id));
  addDocument('landdesign', landDesignDocument);
  addDocument('otherdocument', settings.tentTemplateDocument);

  Object.values<Service>(services).forEach((service, row) => {
    const files = getInitialDocumentTypes(service.entity).map((kind) => addDocument(kind));
    const issuer = service.cancelsPermitsOf
      ? (services as Record<string, Service>)[service.cancelsPermitsOf]
      : undefined;

    const addRequest = (state: State, { permitNumber, ...more }: Partial<StoredRequest>) => {
      const sample = { ...samples.get(service), ...(issuer && cancellationValues) };
      // a cancellation ends a permit of its own, which is known by the same number
      const main =
        issuer && requestStore.create(issuer, samples.get(issuer) ?? {}, undefined, { permitNumber, documents: files });
      if (main) requestStore.changeState(main, 'approved');
      const permit = main ? { mainRequest: main } : { permitNumber };
      requestStore.changeState(
        requestStore.create(service, sample, undefined, { documents: files, ...permit, ...more }),
        state,
        state === 'returned' ? correctionComment : undefined,
      );
    };

    for (const state of allStates) {
      const number = `${service.code}-${state.toUpperCase()}`;
      addRequest(state, { id: createStableId('request', number), number, permitNumber: number });
    }
    service.applicants.forEach((name, column) => {
      const submitted = new Date(Date.now() - (row * 3 + column + 1) * 86400000);
      addRequest(allStates[(row + column) % 8], { submittedAt: submitted, owner: demoAccounts[name] });
    });
  });
  requestStore.all.sort((one, other) => other.submittedAt.getTime() - one.submittedAt.getTime());
}
