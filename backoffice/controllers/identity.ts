import { randomUUID } from 'node:crypto';
import { IdentityClient } from '../../src/app/api/identity';
import { createController } from '../controller';

const createFailure = (code: string) => ({ succeeded: false, errors: [{ code }] });
const success = { succeeded: true, errors: [] };

export const identityController = createController(IdentityClient, {
  changePassword({ signedInAccount, body }) {
    if (signedInAccount.password !== body['oldPassword']) return createFailure('PasswordMismatch');
    if (!body['newPassword'] || body['newPassword'] !== body['confirmPassword'])
      return createFailure('PasswordsDiffer');
    signedInAccount.password = String(body['newPassword']);
    return success;
  },

  forgotPassword({ backOffice, body, origin }) {
    const account = backOffice.findAccount(body['email']);
    if (account) {
      const token = backOffice.oneTimeCodes.issue(account.email);
      const query = new URLSearchParams({ email: account.email, token });
      backOffice.log(`New password for ${account.email}: open ${origin}/portal/reset-password?${query}`);
    }
    return true;
  },

  resetPassword({ backOffice, body }) {
    const account = backOffice.findAccount(body['email']);
    if (!account || backOffice.oneTimeCodes.check(body['email'], body['token']) !== 'right')
      return createFailure('InvalidToken');
    account.password = String(body['password']);
    backOffice.oneTimeCodes.expire(account.email);
    return success;
  },

  confirmEmail({ backOffice, params }) {
    const account = backOffice.findAccount(params.userId);
    if (!account || backOffice.oneTimeCodes.check(params.userId, params.code) !== 'right')
      return createFailure('InvalidToken');
    if (account.status === 1) account.status = 0;
    return success;
  },

  generateOtp({ backOffice, params }) {
    if (backOffice.findAccount(params.username)) backOffice.oneTimeCodes.issue(params.username);
    return {};
  },

  register: () => ({ userId: randomUUID(), ...success }),
  registerExternal: () => success,
  removeLogin: () => success,
  fulfillInvitation: () => success,
});
