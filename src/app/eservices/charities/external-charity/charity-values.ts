import { NewModifyCooperationWithExternalCharitiesRequestDetail as Cooperation } from '../../../api/new-modify-cooperation-with-external-charities';
import { RegisterModifyExternalCharitysRequestDetail as Charity } from '../../../api/register-modify-external-charitys';
import { Model } from '../../../forms/form-definition';

/** Returns the data of an external charity without the data of the cooperation, such as the permit number. */
export function getCharityValues(charity: Charity, cooperation?: object): Model {
  const keysOfNewRequest = ['permitNumber', 'actionNeeded', 'remark', 'nameOfAssociationCenterOrFoundation'];
  const excludedKeys = cooperation ? Object.keys(Cooperation.properties) : keysOfNewRequest;
  const includedKeys = Object.keys(Charity.properties).filter((key) => !excludedKeys.includes(key));
  const charityValues = includedKeys.map((key) => [key, (charity as unknown as Model)[key]]);
  return {
    ...Object.fromEntries(charityValues),
    licenseIssueDate: charity.licenseIssueDate?.toISOString(),
    licenseDateExpiry: charity.licenseDateExpiry?.toISOString(),
  };
}
