import { DynamicClient } from '../../src/app/api/dynamic';
import { HappinessMeterClient } from '../../src/app/api/happiness-meter';
import { PortalContentClient } from '../../src/app/api/portal-content';
import { RamadanRatingClient } from '../../src/app/api/ramadan-rating';
import { controller } from '../call';
import { banners, copyrights, policy, ramadanPages, sponsors } from '../data/portal';

export const portalContentController = controller(PortalContentClient, {
  getBannerContent: () => banners,
  getCopyRightsContent: () => copyrights,
  getPolicyContent: () => policy,
});

export const dynamicController = controller(DynamicClient, {
  getRamadanPublish: ({ office }) => ({ publish: office.ramadan }),
  getRamadanSponsors: () => sponsors,
  getRamadanSponsorsByCategory: ({ values }) =>
    sponsors.filter(({ category }) => String(category.value) === values.category),
  getRamadanPages: () => ramadanPages,
  getRamadanQuickLinks: () => [],
});

export const happinessMeterController = controller(HappinessMeterClient, {
  createOrModifyOrRenewRequest({ office, body }) {
    office.surveys.push(body);
    return { isSuccess: true, requestNumber: `S-${5000 + office.surveys.length}` };
  },
});

export const ramadanRatingController = controller(RamadanRatingClient, {
  createOrModifyOrRenewRequest({ office, body }) {
    office.ratings.push(body);
    return { isSuccess: true };
  },
});
