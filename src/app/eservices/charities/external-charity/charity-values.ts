import { NewModifyCooperationWithExternalCharitiesRequestDetail as Cooperation } from '../../../api/new-modify-cooperation-with-external-charities';
import { RegisterModifyExternalCharitysRequestDetail as Charity } from '../../../api/register-modify-external-charitys';
import { Model } from '../../../forms/form-definition';

/**
 * What the form of a cooperation takes from the registration of the charity abroad. Members that both records have belong
 * to the cooperation, once there is one; the permit's number, the action and the remark always do.
 */
export function getCharityValues(charity: Charity, cooperation?: object): Model {
  const cooperationKeys = cooperation
    ? Object.keys(Cooperation.properties)
    : ['permitNumber', 'actionNeeded', 'remark'];
  const charityKeys = Object.keys(Charity.properties).filter((key) => !cooperationKeys.includes(key));
  const charityValues = charityKeys.map((key) => [key, (charity as unknown as Model)[key]]);
  return {
    ...Object.fromEntries(charityValues),
    licenseIssueDate: charity.licenseIssueDate?.toISOString(),
    licenseDateExpiry: charity.licenseDateExpiry?.toISOString(),
  };
}
