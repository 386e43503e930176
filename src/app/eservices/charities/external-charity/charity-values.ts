import { RegisterModifyExternalCharitysRequestDetail as Charity } from '../../../api/register-modify-external-charitys';
import { Model } from '../../../forms/form-definition';

/** Returns the data of an external charity as form values. */
export const getCharityValues = (charity: Charity): Model => ({
  address: charity.address,
  accountNumber: charity.accountNumber,
  bankName: charity.bankName,
  managerName: charity.managerName,
  activityDescription: charity.activityDescription,
  status: charity.status,
  reports: charity.reports,
  boardOfDirectorsCooperating: charity.boardOfDirectorsCooperating,
  licenseIssueDate: charity.licenseIssueDate?.toISOString(),
  licenseDateExpiry: charity.licenseDateExpiry?.toISOString(),
});

/**
 * Returns the IDs and the status of an external charity. Only the request for a new cooperation contains them. Its main
 * request is the registration of the charity.
 */
export const getRegistrationValues = (charity: Charity): Model => ({
  id: charity.id,
  mainRequestId: charity.id,
  itemId: charity.itemId,
  requesterId: charity.requesterId,
  customerId: charity.customerId,
  reviewComment: charity.reviewComment,
  isFound: charity.isFound,
  isApproved: charity.isApproved,
  isCanceled: charity.isCanceled,
  canRenew: charity.canRenew,
  statusCode: charity.statusCode,
});
