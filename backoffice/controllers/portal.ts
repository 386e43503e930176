/*
 * Serves the content of the portal pages and accepts surveys and ratings. Content handlers return
 * imported data, apart from the Ramadan flag, which is read from the back office on each call. The
 * two submission handlers append the request body unchanged to a list in the back office.
 */
import { DynamicClient } from '../../src/app/api/dynamic';
import { HappinessMeterClient } from '../../src/app/api/happiness-meter';
import { PortalContentClient } from '../../src/app/api/portal-content';
import { RamadanRatingClient } from '../../src/app/api/ramadan-rating';
import { createController } from '../controller';
import { banners, copyrights, policy, ramadanPages, sponsors } from '../data/portal';

export const portalContentController = createController(PortalContentClient, {
  getBannerContent: () => banners,
  getCopyRightsContent: () => copyrights,
  getPolicyContent: () => policy,
});

export const dynamicController = createController(DynamicClient, {
  getRamadanPublish: ({ backOffice }) => ({ publish: backOffice.isRamadanPublished }),
  getRamadanSponsors: () => sponsors,
  // The category value is converted to text because the path parameter is compared strictly.
  getRamadanSponsorsByCategory: ({ params }) =>
    sponsors.filter(({ category }) => String(category.value) === params.category),
  getRamadanPages: () => ramadanPages,
  getRamadanQuickLinks: () => [],
});

export const happinessMeterController = createController(HappinessMeterClient, {
  createOrModifyOrRenewRequest({ backOffice, body }) {
    backOffice.surveys.push(body);
    // The length is read after the new survey has been added, so the first survey in an empty list
    // gets the number S-5001.
    return { isSuccess: true, requestNumber: `S-${5000 + backOffice.surveys.length}` };
  },
});

export const ramadanRatingController = createController(RamadanRatingClient, {
  createOrModifyOrRenewRequest({ backOffice, body }) {
    backOffice.ratings.push(body);
    return { isSuccess: true };
  },
});
