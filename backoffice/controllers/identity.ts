import { randomUUID } from 'node:crypto';
import { IdentityClient } from '../../src/app/api/identity';
import { controller } from '../call';

const refused = (code: string) => ({ succeeded: false, errors: [{ code }] });
const done = { succeeded: true, errors: [] };

export const identityController = controller(IdentityClient, {
  changePassword({ signedIn, body }) {
    if (signedIn.password !== body['oldPassword']) return refused('PasswordMismatch');
    if (!body['newPassword'] || body['newPassword'] !== body['confirmPassword']) return refused('PasswordsDiffer');
    signedIn.password = String(body['newPassword']);
    return done;
  },

  forgotPassword({ office, body, host }) {
    const account = office.account(body['email']);
    if (account) {
      const token = office.codes.issue(account.email);
      const query = new URLSearchParams({ email: account.email, token });
      office.say(`New password for ${account.email}: open ${host}/portal/reset-password?${query}`);
    }
    return true;
  },

  resetPassword({ office, body }) {
    const account = office.account(body['email']);
    if (!account || office.codes.check(body['email'], body['token']) !== 'right') return refused('InvalidToken');
    account.password = String(body['password']);
    office.codes.expire(account.email);
    return done;
  },

  confirmEmail({ office, values }) {
    const account = office.account(values.userId);
    if (!account || office.codes.check(values.userId, values.code) !== 'right') return refused('InvalidToken');
    if (account.status === 1) account.status = 0;
    return done;
  },

  generateOtp({ office, values }) {
    if (office.account(values.username)) office.codes.issue(values.username);
    return {};
  },

  register: () => ({ userId: randomUUID(), ...done }),
  registerExternal: () => done,
  removeLogin: () => done,
  fulfillInvitation: () => done,
});
