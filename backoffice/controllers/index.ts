import type { Controller } from '../controller';
import { authController } from './auth';
import { requestsController, requestTargetsController, subRequestsController } from './catalogue';
import { documentsController } from './documents';
import { identityController } from './identity';
import { informativeControllers } from './informative';
import { lookupsController } from './lookups';
import {
  dynamicController,
  happinessMeterController,
  portalContentController,
  ramadanRatingController,
} from './portal';
import { prayerTimeController } from './prayer-time';
import { ramadanControllers } from './ramadan';
import { serviceControllers } from './services';
import { anonymousRequestController, casesController } from './tracking';

/** All controllers of the mock API, by the first part of their URL path, for example "/API". */
export const controllers: Record<string, Controller[]> = {
  '/API': [
    authController,
    lookupsController,
    documentsController,
    requestTargetsController,
    requestsController,
    subRequestsController,
    anonymousRequestController,
    casesController,
    portalContentController,
    dynamicController,
    happinessMeterController,
    ramadanRatingController,
    prayerTimeController,
    ...ramadanControllers,
    ...informativeControllers,
    ...serviceControllers,
  ],
  '/Identity': [identityController],
};
