import { Injectable } from '@angular/core';
import {
  client,
  code,
  date,
  flag,
  get,
  id,
  isEmptyJson,
  list,
  nested,
  nonEmptyRecord,
  number,
  plainList,
  post,
  record,
  RecordClass,
  remove,
  text,
  time,
  value,
} from './core';
import {
  CreateResult,
  documentMap,
  option,
  pagedListProperties,
  pageQuery,
  statusCountProperties,
  submissionProperties,
  SubmittedRequestsPage,
  UpdateResult,
} from './shared';

/** The e-mail address and password with which a user signs in. */
export class LoginRequest extends record({
  userName: text(),
  password: text(),
  /** The user's ID in the national digital identity. The API links it to the account. */
  uuid: text(),
}) {}

export class TokenResult extends record({
  /** The access token. It is missing if no account is linked to the national digital identity. */
  access_Token: text(),
  /** The lifetime of the token in seconds. The API may send it as a string. */
  expires_In: number(),
  token_Type: text(),
  /**
   * The status of the account: 0 is active, 1 and 3 are not confirmed, 2 is not approved. Other values mean that the
   * user name or password is wrong.
   */
  user_Status: number(),
  errorMessage: text(),
  error: text(),
  error_description: text(),
}) {}

export class AuthOtpRequest extends record({
  email: text(),
  otp: text(),
}) {}

export class AuthOtpResult extends record({
  id: text(),
  otp: text(),
  mobileNumber: text(),
  isUsed: flag(),
  expiredTime: time(),
  validateCount: number(),
  message: text(),
  /** The result of checking a one-time code: "200" means correct, "4" expired and "5" wrong. */
  messageId: code(),
  requestEntityName: text(),
  serviceType: code(),
  email: text(),
  contactId: text(),
}) {}

/** The data with which a user gets an API access token after signing in with the national digital identity. */
export class AuthUaePassTokenRequest extends record({
  grantType: text(),
  scope: text(),
  userName: text(),
  clientId: text(),
  uuid: text(),
  firstName: text(),
  lastName: text(),
  mobile: text(),
  gender: text(),
  nationality: text(),
  emiratesId: text(),
  dateOfBirth: date(),
}) {}

/** The personal data of a user from the national digital identity. */
export class AuthUserInfoResult extends record({
  homeAddressAreaCode: text(),
  errorMessage: text(),
  idCardNumber: text(),
  idType: text(),
  sub: text(),
  homeAddressPOBox: text(),
  passportNumber: text(),
  homeAddressTypeCode: text(),
  homeAddressAreaDescriptionAR: text(),
  maritalStatus: text(),
  homeAddressAreaDescriptionEN: text(),
  occupationFieldCode: text(),
  idCardIssueDate: date(),
  userType: text(),
  fullnameAR: text(),
  fullnameEN: text(),
  homeAddressEmirateCode: text(),
  domain: text(),
  passportExpiryDate: text(),
  gender: text(),
  homeAddressEmirateDescriptionAR: text(),
  lastnameEN: text(),
  occupationCode: text(),
  firstnameEN: text(),
  nationalityAR: text(),
  homeAddressEmirateDescriptionEN: text(),
  homeAddressCityCode: text(),
  photo: text(),
  idn: text(),
  occupationTypeAR: text(),
  passportCountryDescriptionEN: text(),
  passportCountryDescriptionAR: text(),
  homeAddressCityDescriptionEN: text(),
  email: text(),
  homeAddressMobilePhoneNumber: text(),
  dob: date(),
  nationalityEN: text(),
  passportIssueDate: date(),
  homeAddressCityDescriptionAR: text(),
  uuid: text(),
  idCardExpiryDate: date(),
  acr: text(),
  mobile: text(),
  occupationTypeEN: text(),
}) {}

/** The personal data that the back office stores about a user. */
export class ContactInfo extends record({
  id: id(),
  emailAddress: text(),
  firstName: text(),
  lastName: text(),
  idNumber: text(),
  address: text(),
  jobTitle: text(),
  passportNumber: text(),
  mobileNumber: text(),
  homeNumber: text(),
  emiratesId: text(),
  fax: text(),
  postOfficeBox: text(),
  nationality: option(),
  isDonor: flag(),
  /**
   * The role of the user in the organisation: "4" is a member, "5" is the administrator. Nobody can edit or remove the
   * administrator.
   */
  contactRole: option(),
  education: option(),
  age: number(),
  preferredLanguage: option(),
  gender: option(),
  dateOfBirth: date(),
  maritalStatus: option(),
}) {}

export class OrganizationInfo extends record({
  id: id(),
  organizationType: option(),
  name: text(),
  nameEnglish: text(),
  administratorEmail: text(),
  administratorName: text(),
  administratorId: id(),
  administratorFirstName: text(),
  administratorLastName: text(),
  administratorNationality: option(),
  administratorMobileNumber: text(),
  /** The name of the head of the organisation. */
  authorName: text(),
  authorId: id(),
  authorFirstName: text(),
  authorLastName: text(),
  authorMobileNumber: text(),
  authorNationality: option(),
  gender: option(),
  maritalStatus: option(),
  education: option(),
  dateOfBirth: date(),
  addressInUae: text(),
  /**
   * The documents of the organisation, by document type. Its authorisation documents have the type
   * "organizationauthority".
   */
  documents: documentMap(),
  otherOrganization: text(),
  department: text(),
  city: text(),
  website: text(),
  subsidiaries: text(),
  branch: text(),
}) {}

/** Defines a property that contains an API object. The property is undefined if all values of the object are empty. */
const nonEmptyContact = <C extends RecordClass>(type: () => C) => {
  const property = nested(type);
  return {
    ...property,
    parse(json: unknown) {
      const contact = property.parse(json);
      return isEmptyJson(contact?.toJSON()) ? undefined : contact;
    },
  };
};

/**
 * The account of the signed-in user. An individual has `contact`. An organisation has `organization`, and
 * `loggedInUser` is the person who acts for it.
 */
export class AccountOrContactInfo extends record({
  emailAddress: text(),
  /** "266990000" is an individual, "266990001" is an organisation. */
  registrationType: option(),
  /** The role of the account: a value of the enum `UserRole`. */
  role: option(),
  /** "5" means that the user is the administrator of an organisation. */
  accountType: option(),
  contact: nonEmptyContact(() => ContactInfo),
  loggedInUser: nonEmptyContact(() => ContactInfo),
  organization: nonEmptyContact(() => OrganizationInfo),
}) {}

export class AuthContactRequest extends record({
  id: id(),
  firstName: text(),
  lastName: text(),
  mobileNumber: text(),
  homeNumber: text(),
  nationality: code(),
  gender: code(),
  maritalStatus: code(),
  preferredLanguage: code(),
  dateOfBirth: date(),
  islamicConversionDate: date(),
  idNumber: text(),
  emiratesId: text(),
  postOfficeBox: text(),
  address: text(),
  passportNumber: text(),
  fax: text(),
  uuid: text(),
}) {}

export class AuthOrganizationRequest extends record({
  id: id(),
  name: text(),
  administratorId: id(),
  administratorName: text(),
  administratorFirstName: text(),
  administratorLastName: text(),
  administratorMobileNumber: text(),
  administratorNationality: code(),
  authorId: id(),
  authorName: text(),
  authorFirstName: text(),
  authorLastName: text(),
  authorMobileNumber: text(),
  authorNationality: code(),
  gender: code(),
  maritalStatus: code(),
  dateOfBirth: date(),
  addressInUae: text(),
  nationality: code(),
  documents: plainList(),
}) {}

export class AuthOrganizationMemberRequest extends record({
  organizationId: id(),
  emailAddress: text(),
  emiratesId: text(),
  firstName: text(),
  lastName: text(),
  mobileNumber: text(),
  nationality: code(),
  registrationType: text(),
  role: text(),
  gender: code(),
  maritalStatus: code(),
  dateOfBirth: date(),
  accountType: text(),
}) {}

/** A support ticket in the list of tickets of the signed-in user. */
export class CaseSummary extends record(submissionProperties()) {}

export class CasesPage extends record({
  ...pagedListProperties(() => CaseSummary),
  ...statusCountProperties(),
}) {}

export class AuthHistoryItem extends record({
  id: id(),
  status: text(),
  requestNumber: text(),
  submissionDate: text(),
  permitNumber: text(),
  requesterId: id(),
  answer: text(),
  question: text(),
  color: text(),
  totalNumber: number(),
  big: number(),
  medium: number(),
  small: number(),
  orderStatusDesc: text(),
  orderTransDatetime: text(),
  pickup: text(),
  entityName: text(),
  mobile: text(),
}) {}

export class AuthHistoryPagedList extends record(pagedListProperties(() => AuthHistoryItem)) {}

export class AuthReligiousOrCharitableItem extends record({
  id: id(),
  itemId: number(),
  permitNumber: text(),
  eventName: text(),
  eventEndDate: date(),
  eventStartDate: date(),
  eventTimeFrom: time(),
  eventTimeTo: time(),
  creationDate: date(),
  link: text(),
}) {}

export class AuthReligiousOrCharitablePagedList extends record(
  pagedListProperties(() => AuthReligiousOrCharitableItem),
) {}

export class AuthDateForLastRecordResult extends record({
  createOn: date(),
  canCreate: flag(),
  dateCanCreate: text(),
}) {}

export class AuthGeneratedTokenResult extends record({
  token: text(),
  error: text(),
  errorId: code(),
  isSuccess: flag(),
}) {}

export class AuthResolvedTokenResult extends record({
  email: text(),
  mobileNumber: text(),
  fullName: text(),
}) {}

const pagingOptions = { optionalQuery: pageQuery };

@Injectable({ providedIn: 'root' })
export class AuthClient extends client({
  login: post('/auth/login', TokenResult, { body: LoginRequest }),
  createOTP: post('/auth/createotplogin', CreateResult),
  getOtpByEmail: post('/auth/getotpbyemail', AuthOtpResult, { body: AuthOtpRequest }),

  loginByUaePass: post('/auth/uaepass/login', TokenResult),
  obtainAuthenticatedUserInfo: get('/auth/authenticateduserinfo/{accessToken}', AuthUserInfoResult),
  getTokenForUAEPASS: post('/auth/login/byuaepass', TokenResult, { body: AuthUaePassTokenRequest }),

  register: post('/auth/register', CreateResult),
  createContactWebUser: post('/auth/register/createcontactwebuser', CreateResult),
  addMemberToOrganization: post('/auth/organization/member', CreateResult, { body: AuthOrganizationMemberRequest }),
  getDashboardContactsDetailsInfo: get('/auth/contacts/dashboard', list(ContactInfo)),
  getDashboardContactsDetailsInfoById: get('/auth/contacts/dashboard/{contactId}', nonEmptyRecord(ContactInfo)),
  deleteOrganizationContactByContactId: remove('/auth/organization/delete/contact/{contactId}', value<boolean>()),

  getAccountOrContactInfo: get('/auth/contactinfo', nonEmptyRecord(AccountOrContactInfo)),
  updateContact: post('/auth/contact/update', UpdateResult, { body: AuthContactRequest }),
  updateOrganization: post('/auth/organization/update', UpdateResult, { body: AuthOrganizationRequest }),
  updateOrganizationResponsibleContact: post('/auth/organization/update/responsible', UpdateResult),

  getProvidedServices: get('/auth/dashboard/serviceprovided', SubmittedRequestsPage, pagingOptions),
  getProvidedCases: get('/auth/dashboard/caseprovided', CasesPage, pagingOptions),
  getFilterSubmittedServices: post('/auth/dashboard/filter/serviceprovided', SubmittedRequestsPage, pagingOptions),
  getFilterSubmittedCase: post('/auth/dashboard/filter/case', CasesPage, pagingOptions),
  getProvidedServicesdashboard: get('/auth/dashboard/document', SubmittedRequestsPage),
  getProvidedServicesdashboardForCase: get('/auth/dashboard/document/case', SubmittedRequestsPage),

  getResponseForKarsaNowByEmail: post('/auth/getresponseforkarsanowbyemail', AuthHistoryPagedList),
  getHistoryDetailsById: post('/auth/gethistorydetailsbyid', AuthHistoryPagedList),
  getListOfReligiousOrCharitable: post('/auth/getlistofreligiousorcharitable', AuthReligiousOrCharitablePagedList),
  getDateForLastRecord: post('/auth/getdateforlastrecord', AuthDateForLastRecordResult),
  generateToken: post('/auth/generatetoken', AuthGeneratedTokenResult),
  resolveToken: post('/auth/resolvetoken', AuthResolvedTokenResult),
}) {}
