import { NewModifyCooperationWithExternalCharitiesRequestDetail as Cooperation } from '../../../api/new-modify-cooperation-with-external-charities';
import { RegisterModifyExternalCharitysRequestDetail as Charity } from '../../../api/register-modify-external-charitys';
import { Model } from '../../../forms/form-definition';

/**
 * Returns the form values that come from the registration of an external charity. If there is a cooperation, its own
 * properties take precedence. Permit number, action and remark never come from the registration.
 */
export function getCharityValues(charity: Charity, cooperation?: object): Model {
  const excludedKeys = cooperation ? Object.keys(Cooperation.properties) : ['permitNumber', 'actionNeeded', 'remark'];
  const includedKeys = Object.keys(Charity.properties).filter((key) => !excludedKeys.includes(key));
  const charityValues = includedKeys.map((key) => [key, (charity as unknown as Model)[key]]);
  return {
    ...Object.fromEntries(charityValues),
    licenseIssueDate: charity.licenseIssueDate?.toISOString(),
    licenseDateExpiry: charity.licenseDateExpiry?.toISOString(),
  };
}
