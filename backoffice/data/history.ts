import { settings } from '../../src/app/settings';
import { certificate } from '../documents';
import type { Office } from '../office';
import { reasons, states, type Service, type State, type StoredRequest } from '../requests';
import { identifier, t } from '../text';
import { firstKinds, kindByName } from './files';
import { library } from './library';
import { landDesign } from './offers';
import { services } from './services';

const comment = t(
  'يرجى إرفاق نسخة أوضح من المستند:\n1- بالألوان\n2- يظهر فيها الرقم كاملاً: 784-1985-1234567-1\nللاستفسار 04-321-0000 / 800-83566',
  'Please attach a clearer copy of the document:\n1. in colour\n2. with the whole number: 784-1985-1234567-1\nQuestions: 04-321-0000 / 800-83566',
);
const all: State[] = [...(Object.keys(states) as (keyof typeof states)[]), 'cancelled', 'renewed', 'expired'];

const cancellation = {
  actionNeeded: '3',
  ...Object.fromEntries(reasons.map((name) => [name, 'لم تعد الحاجة إلى التصريح قائمة.'])),
};

/** The passport and the CV that the members of the known boards share. */
export const memberFiles = ['passportcopy', 'cv'].map((kind) => identifier('document', kind));

/**
 * What an office has on file when it opens: of every service a known request in each state, and on the dashboards of the
 * demo accounts a mixture of them. `samples` holds what the requests say.
 */
export function fill({ requests, documents, demo }: Office, samples: Map<Service, Record<string, unknown>>) {
  const file = (kind: string, id?: string) => {
    const name = kindByName(kind).documentConfigurationName.en;
    const expDate = /passport|commercial/.test(kind) ? new Date(Date.now() + 365 * 86400000).toISOString() : undefined;
    return documents.add({ fileName: `${name}.pdf`, content: certificate(name), kind, expDate }, id).id;
  };
  ['passportcopy', 'cv'].forEach((kind, index) => file(kind, memberFiles[index]));
  library.forEach((one, id) => documents.add(one, id));
  file('landdesign', landDesign);
  file('otherdocument', settings.tentTemplateDocument);

  Object.values<Service>(services).forEach((service, row) => {
    const files = firstKinds(service.entity).map((kind) => file(kind));
    const issuer = service.ends ? (services as Record<string, Service>)[service.ends] : undefined;

    const store = (state: State, { permitNumber, ...more }: Partial<StoredRequest>) => {
      const sample = { ...samples.get(service), ...(issuer && cancellation) };
      // a cancellation ends a permit of its own, which is known by the same number
      const main =
        issuer && requests.create(issuer, samples.get(issuer) ?? {}, undefined, { permitNumber, documents: files });
      if (main) requests.move(main, 'approved');
      const own = main ? { main } : { permitNumber };
      requests.move(
        requests.create(service, sample, undefined, { documents: files, ...own, ...more }),
        state,
        state === 'returned' ? comment : undefined,
      );
    };

    for (const state of all) {
      const number = `${service.code}-${state.toUpperCase()}`;
      store(state, { id: identifier('request', number), number, permitNumber: number });
    }
    service.applicants.forEach((name, column) => {
      const submitted = new Date(Date.now() - (row * 3 + column + 1) * 86400000);
      store(all[(row + column) % 8], { submitted, owner: demo[name] });
    });
  });
  requests.all.sort((one, other) => other.submitted.getTime() - one.submitted.getTime());
}
