/*
 * Handles registration, passwords, e-mail confirmation, invitations and one-time codes. It differs
 * from the other clients in its second argument: calls go to `settings.identityRoot` and are
 * marked as sent without authorization. A forgotten password takes two calls, `forgotPassword`
 * with the e-mail address and then `resetPassword` with the address, the new password and a token.
 */
import { Injectable } from '@angular/core';
import { settings } from '../settings';
import { client, flag, id, plainList, post, record, remove, text, value } from './core';

/**
 * A completed call can still carry a failure, so check `succeeded`. The entries of `errors` are
 * `unknown` and have to be narrowed before use.
 */
export class IdentityResult extends record({ succeeded: flag(), errors: plainList<unknown>() }) {}

/**
 * Adds the `userId` of the registration to the fields of `IdentityResult`.
 */
export class IdentityRegisterResult extends record({
  userId: id(),
  succeeded: flag(),
  errors: plainList<unknown>(),
}) {}

/**
 * Has no fields, so a caller can only tell whether the call completed.
 */
export class IdentityOtpResult extends record({}) {}

/**
 * The confirmation is part of the body, so fill in both new password fields.
 */
export class IdentityChangePasswordRequest extends record({
  oldPassword: text(),
  newPassword: text(),
  confirmPassword: text(),
}) {}

export class IdentityForgotPasswordRequest extends record({ email: text() }) {}

/**
 * The `token` belongs in the body here, while `confirmEmail` sends its `code` in the query.
 */
export class IdentityResetPasswordRequest extends record({ email: text(), password: text(), token: text() }) {}

/** API client for passwords, e-mail confirmation and external logins. */
@Injectable({ providedIn: 'root' })
export class IdentityClient extends client(
  {
    register: post('/identity', IdentityRegisterResult, { hasBadRequestMessage: true }),
    registerExternal: post('/identity/logins/external', IdentityResult, { hasBadRequestMessage: true }),
    removeLogin: remove('/identity/logins/external', IdentityResult, { body: true }),
    changePassword: post('/identity/password/change', IdentityResult, {
      body: IdentityChangePasswordRequest,
      hasBadRequestMessage: true,
    }),
    confirmEmail: post('/identity/confirm', IdentityResult, {
      query: ['userId', 'code'],
      body: false,
      hasBadRequestMessage: true,
    }),
    forgotPassword: post('/identity/password/forgot', value(), { body: IdentityForgotPasswordRequest }),
    resetPassword: post('/identity/password/reset', IdentityResult, {
      body: IdentityResetPasswordRequest,
      hasBadRequestMessage: true,
    }),
    fulfillInvitation: post('/identity/invitations/fulfill', IdentityResult, { hasBadRequestMessage: true }),
    generateOtp: post('/identity/otp', IdentityOtpResult, { query: ['username'], body: false }),
  },
  { baseUrl: settings.identityRoot, sendsAuthorization: false },
) {}
