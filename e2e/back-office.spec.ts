/*
 * Tests the local back office through its HTTP API, without opening the app's pages. The tests
 * submit requests through a client made by createApiClient, then use the backOffice fixture for
 * what an applicant cannot do, such as approving a request or reading a one-time code. Reading the
 * data again through the API shows the effect. Most steps depend on the state left by the step
 * before, so their order within a test matters.
 */
import { expect, test, type BackOffice } from './fixtures';
import type { APIRequestContext } from '@playwright/test';
import { readFileSync } from 'node:fs';
import type { AccountName } from '../backoffice/data/accounts';

/** Creates an API client that sends the same headers as the app. Without `account`, it calls the API as a visitor. */
const createApiClient = async (
  request: APIRequestContext,
  backOffice: BackOffice,
  account?: AccountName,
  language = 'en',
) => {
  const headers: Record<string, string> = { 'Accept-Language': language };
  // The sign-in happens once, when the client is created, and the token is reused for all its
  // calls. A client for another language therefore signs in again.
  if (account) headers['Authorization'] = `Bearer ${(await backOffice.runCommand('signIn', { account })).accessToken}`;
  return {
    // The status is not checked here. An error answer shows up later, when an expectation does not
    // find its values in the parsed JSON.
    get: async (path: string) => (await request.get(`/API${path}`, { headers })).json(),
    post: async (path: string, data: object) => (await request.post(`/API${path}`, { headers, data })).json(),
  };
};

const ticket = { caseType: '1', caseCategory: '2', caseSubject: 'Lights', caseDetails: 'They flicker.', urgent: true };

test('in the local back office, a request can be submitted, returned for correction, corrected and approved', async ({
  backOffice,
  request,
}) => {
  const app = await createApiClient(request, backOffice, 'individual');
  // The account may already have requests, so the test compares the count before and after
  // submission instead of expecting a fixed number.
  const before = await app.get('/auth/dashboard/document/case');
  const { requestNumber, workingDays } = await app.post('/cases', ticket);
  expect(workingDays).toBeGreaterThan(0);

  // The new request must be the first row of the first page, so the list has to start with the
  // latest one.
  const [row] = (await app.get('/auth/dashboard/caseprovided?pageIndex=1&pageSize=5')).items;
  expect(row).toMatchObject({ requestNumber, itemUrl: 'case-managment', statusReason: { value: '1', label: 'New' } });
  const after = await app.get('/auth/dashboard/document/case');
  expect(after.newStatusCount).toBe(before.newStatusCount + 1);
  // Another account that searches for the exact request number must find nothing, because requests
  // are visible to their own applicant.
  const others = await (
    await createApiClient(request, backOffice, 'charity')
  ).post('/auth/dashboard/filter/case', { requestNumber });
  expect(others.totalCountRecords).toBe(0);

  await backOffice.setRequestState(requestNumber, 'returned', 'Which lamp?');
  // The same account reads the request in Arabic. The label of category 2 follows the
  // Accept-Language header, while the subject stays as it was typed.
  const arabic = await createApiClient(request, backOffice, 'individual', 'ar');
  expect(await arabic.get(`/cases/${requestNumber}/request`)).toMatchObject({
    isFound: true,
    reviewComment: 'Which lamp?',
    caseCategory: { value: '2', label: 'مسجد' },
    caseSubject: 'Lights',
  });

  // The correction sends one field. The back office must merge it into the request, so caseSubject
  // keeps its old value, and the comment of the reviewer disappears.
  await app.post(`/cases/review/${requestNumber}`, { caseDetails: 'The one at the door.' });
  const corrected = await app.get(`/cases/${requestNumber}/request`);
  expect(corrected).toMatchObject({
    caseDetails: 'The one at the door.',
    caseSubject: 'Lights',
    statusCode: '266990010',
  });
  expect(corrected.reviewComment).toBeUndefined();

  await backOffice.setRequestState(requestNumber, 'approved');
  const { permitNumber, isApproved } = await app.get(`/cases/${requestNumber}/request`);
  expect(isApproved).toBe(true);
  // The permit number is read after the approval and leads to the certificate, whose download URL
  // then works without the Authorization header. A PDF file starts with the five bytes checked
  // below.
  const certificate = await app.get(`/documents/scanqrcode/${permitNumber}/incident/0`);
  expect(certificate.documentType.documentConfigurationInternalName).toBe('permitdocument');
  expect((await (await request.get(certificate.downloadUrl)).body()).subarray(0, 5).toString()).toBe('%PDF-');
});

test('the local back office changes a permit only after approving the request to modify or cancel it', async ({
  backOffice,
  request,
}) => {
  const app = await createApiClient(request, backOffice, 'charity');
  // Loads the permit anew on each call, so that the expectations before and after an approval
  // compare current data.
  const loadPermit = () => app.get('/newmodifycooperationwithexternalcharities/COOPERATION-APPROVED/permit');
  const { id: mainRequestId, bankNameCooperation } = await loadPermit();

  const change = { mainRequestId, actionNeeded: '4', bankNameCooperation: 'New bank' };
  const modification = await app.post('/newmodifycooperationwithexternalcharities', change);
  // Submitting the modification must leave the permit alone: it still has the bank name that was
  // read at the start. The new name appears after the approval.
  expect(await loadPermit()).toMatchObject({ bankNameCooperation });
  await backOffice.setRequestState(modification.requestNumber, 'approved');
  expect(await loadPermit()).toMatchObject({ bankNameCooperation: 'New bank', isCanceled: false });

  const cancellation = { mainRequestId, actionNeeded: 3, cancellationReason: 'Finished' };
  const { requestNumber } = await app.post('/cancelcooperationwithexternalcharities', cancellation);
  // This status belongs to the permit, so it is asked with the permit's ID and not with the number
  // of the cancellation request. A pending cancellation gives isFound true and isCancelApproved
  // false.
  const loadCancellationStatus = () =>
    app.get(`/cancelcooperationwithexternalcharities/getiscancelapproved/${mainRequestId}`);
  expect(await loadCancellationStatus()).toEqual({ isFound: true, isCancelApproved: false });
  await backOffice.setRequestState(requestNumber, 'returned', 'Why?');
  // A cancellation request is also read through the route for modifications. Its id is then that
  // of the permit, which is why the expectation below compares it with mainRequestId.
  const loadRequest = (number: string) => app.get(`/newmodifycooperationwithexternalcharities/${number}/request`);
  expect(await loadRequest(requestNumber)).toMatchObject({
    id: mainRequestId,
    cancellationReason: 'Finished',
    reviewComment: 'Why?',
  });
  // The app corrects a returned cancellation request by submitting a new one, which replaces the returned one.
  const corrected = await app.post('/cancelcooperationwithexternalcharities', {
    ...cancellation,
    cancellationReason: 'Moved',
  });
  expect(await loadRequest(requestNumber)).toMatchObject({ isFound: false });
  expect(await loadRequest(corrected.requestNumber)).toMatchObject({ cancellationReason: 'Moved' });
  // The replacement starts unapproved, so the permit remains valid until the new request number is
  // approved.
  expect(await loadCancellationStatus()).toEqual({ isFound: true, isCancelApproved: false });
  await backOffice.setRequestState(corrected.requestNumber, 'approved');
  expect(await loadPermit()).toMatchObject({ isCanceled: true });
});

test('approving a modification changes the existing licence, while approving a renewal creates a new licence', async ({
  backOffice,
  request,
}) => {
  const app = await createApiClient(request, backOffice, 'charity');
  const loadLicence = (number: string) => app.get(`/newcharitieslicenseregistration/${number}/permit`);
  // Takes a follow-up request through its whole course: it looks up the ID of the licence,
  // submits, has the request returned, corrects it and approves it. The result is the number under
  // which a renewal's new licence can be loaded.
  const approveFollowUp = async (number: string, body: object) => {
    const { id: mainRequestId } = await loadLicence(number);
    const { requestNumber } = await app.post('/renewmodifycharitieslicenseregistration', { ...body, mainRequestId });
    await backOffice.setRequestState(requestNumber, 'returned');
    // A correction cannot turn a modification into a renewal, so the back office ignores its `actionNeeded`.
    const correction = { managerName: 'Salem', actionNeeded: '2' };
    await app.post(`/renewmodifycharitieslicenseregistration/review/${requestNumber}`, correction);
    await backOffice.setRequestState(requestNumber, 'approved');
    // The new licence has the number of the request with its first V replaced by P. A string
    // pattern replaces one match, so a later V would stay.
    return requestNumber.replace('V', 'P');
  };
  await approveFollowUp('CHARITY-LICENCE-APPROVED', { actionNeeded: '4', charityName: 'Al Waha' });
  // The charity name comes from the submission and the manager name from the correction, so this
  // checks that approval applies both.
  const changed = { charityName: 'Al Waha', managerName: 'Salem', isRenewed: false };
  expect(await loadLicence('CHARITY-LICENCE-APPROVED')).toMatchObject(changed);
  const renewed = await approveFollowUp('CHARITY-LICENCE-APPROVED', { actionNeeded: '2', charityName: 'Al Nakheel' });
  // The renewal marks the old licence as renewed but leaves its names alone: it is still Al Waha,
  // while the new licence is Al Nakheel and not yet renewed itself.
  expect(await loadLicence('CHARITY-LICENCE-APPROVED')).toMatchObject({ ...changed, isRenewed: true });
  expect(await loadLicence(renewed)).toMatchObject({ charityName: 'Al Nakheel', isApproved: true, isRenewed: false });
});

test('a modified external charity can be loaded by its old and by its new ID', async ({ backOffice, request }) => {
  const app = await createApiClient(request, backOffice, 'charity');
  const loadCharities = async () => {
    const charities: { value: string; label: string }[] = await app.post('/lookups/getapprovecharity', {});
    // The modification keeps the name of the charity, so the same filter finds it before and after
    // the approval.
    return charities.filter(({ label }) => label.startsWith('مؤسسة الأمل'));
  };
  const loadRequest = (id: string) => app.get(`/registermodifyexternalcharity/getrequestbyid/${id}`);
  const [{ value: id, label }] = await loadCharities();
  const { boardOfDirectorsCooperating: board } = await loadRequest(id);
  const values = { nameOfAssociationCenterOrFoundation: label, managerName: 'Noor', mainRequestId: id };
  // Leaves out the first board member. A board of three would have two members after the approval,
  // which the length check at the end expects. The board must have at least one member for this to
  // work.
  const change = { ...values, actionNeeded: '4', boardOfDirectorsCooperating: board.slice(1) };
  const { requestNumber } = await app.post('/registermodifyexternalcharity', change);
  // Until the approval, the old ID still returns the old data.
  expect(await loadRequest(id)).not.toMatchObject({ managerName: 'Noor' });
  await backOffice.setRequestState(requestNumber, 'approved');
  const [modifiedCharity, ...others] = await loadCharities();
  // The modified charity must take the place of the old one in the list, not appear beside it.
  expect(others).toEqual([]);
  for (const charityId of [id, modifiedCharity.value]) {
    const charity = await loadRequest(charityId);
    // Both IDs lead to the same record, which carries the new ID. Requests that still refer to the
    // old ID therefore keep working.
    expect(charity).toMatchObject({ id: modifiedCharity.value, managerName: 'Noor' });
    expect(charity.boardOfDirectorsCooperating).toHaveLength(board.length - 1);
  }
});

test('the local back office lists an uploaded file under its document type and returns it unchanged', async ({
  backOffice,
  request,
}) => {
  const app = await createApiClient(request, backOffice, 'charity');
  const [documentType] = await app.get('/documents/getdocumentconfiguration?entityLogicalName=account');
  const { documentId } = await app.post('/documents/upload?objectType=account', {
    fileName: 'تفويض.pdf',
    configuration: documentType,
    fileContentBase64: `data:application/pdf;base64,${Buffer.from('letter').toString('base64')}`,
  });
  const { organization } = await app.get('/auth/contactinfo');
  // The upload alone returns an ID. The file appears in the organization's documents after this
  // update has attached it.
  await app.post('/auth/organization/update', { id: organization.id, documents: [documentId] });
  const { documents } = (await app.get('/auth/contactinfo')).organization;
  expect(documents.organizationauthority).toMatchObject([{ id: documentId, fileName: 'تفويض.pdf' }]);
  // Downloading the text that was encoded above proves that the data URL prefix was removed and
  // the content decoded correctly.
  expect(await (await request.get(documents.organizationauthority[0].downloadUrl)).text()).toBe('letter');
});

test('the local back office accepts a one-time code unless it is wrong or expired', async ({ backOffice, request }) => {
  const app = await createApiClient(request, backOffice);
  const email = 'individual@example.com';
  // Without a code, this call makes the back office issue one, which the test then reads directly
  // instead of receiving a message.
  await app.post('/auth/createotplogin', { email, otp: null });
  const otp = await backOffice.getOneTimeCode(email);
  const checkCode = async (code: string | null) =>
    (await app.post('/auth/getotpbyemail', { email, otp: code })).messageId;
  // The wrong code is tried first, so the next check also shows that a failed attempt does not use
  // up the real code.
  expect(await checkCode('000000')).toBe('5');
  expect(await checkCode(otp)).toBe('200');
  // Ends the validity at once, so the test need not wait. The code that was just accepted now
  // gives a different messageId.
  await backOffice.runCommand('expireCode', { address: email });
  expect(await checkCode(otp)).toBe('4');

  const mobileNumber = '0507778899';
  const [service] = await app.get('/anonymousrequest/getsubrequestsoption');
  // Each search requests a new code first, so the second search does not depend on the first one's
  // code.
  const findRequests = async () => {
    await app.post('/anonymousrequest/createotp', { serviceType: service.value, mobileNumber });
    const code = await backOffice.getOneTimeCode(mobileNumber);
    return app.post('/anonymousrequest/getsubmittedservices', { otp: code, pageIndex: 1, pageSize: 10, mobileNumber });
  };
  expect(await findRequests()).toMatchObject({ errorId: '6', items: [] });
  // The request is created without an account. The mobile number alone connects it with the
  // visitor's search.
  await backOffice.createRequest('CasesClient', { values: { mobileNumber } });
  expect((await findRequests()).items).toHaveLength(1);
});

test('a test can simulate a failed API call once or permanently', async ({ backOffice, request }) => {
  const operation = 'DynamicClient.getRamadanPublish';
  const getStatus = async () => (await request.get('/API/ramadandynamic/getramadanpublish')).status();
  await backOffice.mockResponse(operation, 'serverError');
  // The elements of the array are awaited from left to right: the first call takes the simulated
  // failure and the second gets the normal answer.
  expect([await getStatus(), await getStatus()]).toEqual([500, 200]);
  await backOffice.mockResponse(operation, 'noContent', { every: true });
  expect([await getStatus(), await getStatus()]).toEqual([204, 204]);
  // Two calls from each pair make four, so simulated answers are recorded too.
  expect(await backOffice.getCalls(operation)).toHaveLength(4);
  // An unknown operation name is rejected. Otherwise a misspelt name would leave a test running
  // without its simulated failure.
  await expect(backOffice.mockResponse('DynamicClient.nothing', 'serverError')).rejects.toThrow('no operation');
});

test('the local back office sends the Content-Security-Policy header that docs/deployment.md describes', async ({
  request,
}) => {
  const policy = (await request.get('/')).headers()['content-security-policy'];
  // The documentation must contain the whole directive character for character, so a change of the
  // policy has to be made in both places.
  expect(readFileSync('docs/deployment.md', 'utf8')).toContain(`add_header Content-Security-Policy "${policy}";`);
});
