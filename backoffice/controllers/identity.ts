/*
 * Handles password changes, password resets and email confirmation for the accounts of the back
 * office. `forgotPassword` and `generateOtp` create one-time codes, which `resetPassword` and
 * `confirmEmail` check before they change an account. A rejected call returns a failure result
 * with an error code instead of throwing.
 */
import { randomUUID } from 'node:crypto';
import { IdentityClient } from '../../src/app/api/identity';
import { createController } from '../controller';
import { accountStatus } from '../data/accounts';

const createFailure = (code: string) => ({ succeeded: false, errors: [{ code }] });
/**
 * Several handlers return this same object, so it must not be modified. `register` copies its
 * fields into a new object.
 */
const success = { succeeded: true, errors: [] };

export const identityController = createController(IdentityClient, {
  changePassword({ signedInAccount, body }) {
    if (signedInAccount.password !== body['oldPassword']) return createFailure('PasswordMismatch');
    // An empty new password and a differing confirmation are reported with the same code.
    if (!body['newPassword'] || body['newPassword'] !== body['confirmPassword'])
      return createFailure('PasswordsDiffer');
    signedInAccount.password = String(body['newPassword']);
    return success;
  },

  forgotPassword({ backOffice, body, origin }) {
    const account = backOffice.findAccountByEmail(body['email']);
    if (account) {
      const token = backOffice.oneTimeCodes.createCode(account.email);
      const query = new URLSearchParams({ email: account.email, token });
      backOffice.log(`New password for ${account.email}: open ${origin}/portal/reset-password?${query}`);
    }
    // The answer is the same for known and unknown addresses; only the log shows a difference.
    return true;
  },

  resetPassword({ backOffice, body }) {
    const account = backOffice.findAccountByEmail(body['email']);
    const isTokenValid = backOffice.oneTimeCodes.checkCode(body['email'], body['token']) === 'right';
    if (!account || !isTokenValid) return createFailure('InvalidToken');
    account.password = String(body['password']);
    // Rejected attempts return earlier, so the code is expired only once the password has been
    // replaced.
    backOffice.oneTimeCodes.expireLatestCode(account.email);
    return success;
  },

  confirmEmail({ backOffice, params }) {
    const account = backOffice.findAccountByEmail(params.userId);
    const isCodeValid = backOffice.oneTimeCodes.checkCode(params.userId, params.code) === 'right';
    if (!account || !isCodeValid) return createFailure('InvalidToken');
    // Only an unconfirmed account becomes active. An account in another state keeps its status,
    // although the call still succeeds.
    if (account.status === accountStatus.unconfirmed) account.status = accountStatus.active;
    return success;
  },

  generateOtp({ backOffice, params }) {
    if (backOffice.findAccountByEmail(params.username)) backOffice.oneTimeCodes.createCode(params.username);
    return {};
  },

  register: () => ({ userId: randomUUID(), ...success }),
  registerExternal: () => success,
  removeLogin: () => success,
  fulfillInvitation: () => success,
});
