import { exactly, filledText, matching, oneOf, optional, record, trimmedText } from '../check';
import { refusal, signInRequest, type Caller } from './request';
import { acceptToken } from '../live/session';
import { openAccount } from '../session/accounts';
import type { DeliveryMode } from '../session/codes';
import { invitationFault, redeemInvitation } from '../session/invitations';

const phone = matching(/^\+\d{8,15}$/, 'a number such as +70000000001');
const code = matching(/^\d{4}$/, 'four digits');

/** Real people's numbers have no business here. */
const isPlayNumber = (number: string) => number.startsWith('+70');

const fieldError = (key: string, message: string) => refusal({ key, message });

const sendCode = (
  { codes, captchaTokens }: Caller['backend'],
  number: string,
  mode: DeliveryMode,
  captcha = '',
) => {
  if (!isPlayNumber(number)) return fieldError('phone', 'error_invalid_format');
  const { smsAllowed, callAllowed, needCaptcha } = codes.limitsOf(number);
  const isAllowed =
    mode === 'SMS' ? smsAllowed && (!needCaptcha || captchaTokens.redeem(captcha)) : callAllowed;
  // An empty list makes the client ask for the limits and explain them.
  if (!isAllowed) return refusal();
  codes.send(number, mode);
  return { status: true };
};

const confirmCode = (
  { world, codes, tokens, accountChanged }: Caller['backend'],
  number: string,
  given: string,
  mode: DeliveryMode,
) => {
  const fault = codes.faultOf(number, given, mode);
  if (fault) return fieldError('code', fault);
  const person = world.personByPhone(number);
  if (!person) return fieldError('phone', 'error_doesnt_match');
  codes.use(number);
  person.phoneConfirmed = true;
  accountChanged();
  return { jwt: tokens.issue(person.id, person.isAdmin ? 'admin' : 'user') };
};

const NAME_LENGTH = 64;
const FOREIGN_CHARACTERS = /[^\p{L}\p{M}\p{N} .'’-]/u;

const nameFault = (key: string, name: string) => {
  if (FOREIGN_CHARACTERS.test(name)) return fieldError(key, 'error_invalid_format');
  if (name.length > NAME_LENGTH) return fieldError(key, 'error_too_long');
};

export const signInRequests = {
  getPhoneLimits: signInRequest({ data: record({ phone }) }, ({ data }, { backend }) => ({
    ...backend.codes.limitsOf(data.phone),
    captchaSiteKey: 'local',
  })),

  checkPhone4: signInRequest(
    { data: record({ phone, extended: exactly(true), captcha: optional(filledText) }) },
    ({ data }, { backend }) => sendCode(backend, data.phone, 'SMS', data.captcha),
  ),

  checkPhoneByCall4: signInRequest(
    { data: record({ phone, extended: exactly(true) }) },
    ({ data }, { backend }) => sendCode(backend, data.phone, 'CALL'),
  ),

  ackPhone2: signInRequest(
    { data: record({ phone, code, mode: exactly('SMS') }) },
    ({ data }, { backend }) => confirmCode(backend, data.phone, data.code, 'SMS'),
  ),

  ackPhoneByCall: signInRequest({ data: record({ phone, code }) }, ({ data }, { backend }) =>
    confirmCode(backend, data.phone, data.code, 'CALL'),
  ),

  registerByPhone: signInRequest(
    {
      data: record({
        phone,
        code,
        name: trimmedText,
        mode: oneOf<DeliveryMode>('SMS', 'CALL'),
        surname: optional(filledText),
        inviteKey: optional(filledText),
      }),
    },
    ({ data }, { backend }) => {
      const { world, codes, tokens, accountChanged } = backend;
      const fault = codes.faultOf(data.phone, data.code, data.mode);
      if (fault) return fieldError('code', fault);
      if (world.personByPhone(data.phone)) return fieldError('phone', 'error_uniqueness_violated');
      const badName =
        (data.name ? undefined : fieldError('name', 'error_empty')) ??
        nameFault('name', data.name) ??
        nameFault('surname', data.surname ?? '');
      if (badName) return badName;

      const mode = world.invitationMode;
      const usesKey = mode === 'registration' || (mode !== 'off' && !!data.inviteKey);
      const keyFault = usesKey && invitationFault(world, data.inviteKey);
      if (keyFault) return fieldError('inviteKey', keyFault);

      const person = openAccount(world, data);
      if (usesKey) redeemInvitation(world, person, data.inviteKey);
      codes.use(data.phone);
      accountChanged();
      return { jwt: tokens.issue(person.id) };
    },
  ),

  setToken: signInRequest(
    { data: record({ token: filledText }) },
    ({ data }, { backend, connection }) => acceptToken(backend, connection, data.token),
  ),
};
