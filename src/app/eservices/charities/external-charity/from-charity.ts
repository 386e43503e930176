import { NewModifyCooperationWithExternalCharitiesRequestDetail as Cooperation } from '../../../api/new-modify-cooperation-with-external-charities';
import { RegisterModifyExternalCharitysRequestDetail as Charity } from '../../../api/register-modify-external-charitys';
import { Model } from '../../../forms/definition';

/**
 * What the form of a cooperation takes from the registration of the charity abroad. Members that both records have belong
 * to the cooperation, once there is one; the permit's number, the action and the remark always do.
 */
export function fromCharity(charity: Charity, cooperation?: object): Model {
  const own = cooperation ? Object.keys(Cooperation.members) : ['permitNumber', 'actionNeeded', 'remark'];
  const names = Object.keys(Charity.members).filter((name) => !own.includes(name));
  return {
    ...Object.fromEntries(names.map((name) => [name, (charity as unknown as Model)[name]])),
    licenseIssueDate: charity.licenseIssueDate?.toISOString(),
    licenseDateExpiry: charity.licenseDateExpiry?.toISOString(),
  };
}
