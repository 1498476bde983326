import { between, filledText, Malformed, optional, trimmedText } from '../check';
import { refusal, sessionRequest, signInRequest } from './request';
import {
  areInvitationsNeeded,
  invitationFault,
  invitationsOf,
  isInvitationKey,
  makeInvitations,
  needsInvitation,
  redeemInvitation,
} from '../session/invitations';

/** These carry their fields beside the type, unlike the other sign-in requests. */
export const invitationSignInRequests = {
  getInviteConfig: signInRequest(
    { token: optional(filledText) },
    ({ token }, { backend: { world, tokens } }) => {
      const mode = world.invitationMode;
      const person = world.people.get((token && tokens.read(token)?.user) || 0);
      return {
        enabled: mode !== 'off',
        required: areInvitationsNeeded(world),
        entryGate: mode === 'entry',
        registrationNeedsKey: mode === 'registration',
        needsKey: !!person && needsInvitation(world, person),
      };
    },
  ),

  redeemInviteKey: signInRequest(
    { token: filledText, inviteKey: trimmedText },
    ({ token, inviteKey }, { backend }) => {
      const person = backend.world.people.get(backend.tokens.read(token)?.user ?? 0);
      if (!person) return { status: false, error: 'UNAUTHORIZED' };
      if (needsInvitation(backend.world, person)) {
        const error = invitationFault(backend.world, inviteKey);
        if (error) return { status: false, error };
        redeemInvitation(backend.world, person, inviteKey);
        backend.accountChanged();
      }
      return { status: true, approved: true };
    },
  ),

  inviteLinkOpened: signInRequest(
    { code: filledText },
    // Statistics, which nobody reads here.
    ({ code }) => {
      if (!isInvitationKey(code)) throw new Malformed('code is no invitation key');
    },
  ),
};

export const invitationRequests = {
  getInviteKeys: sessionRequest({}, (_, { backend: { world }, person }) => ({
    status: true,
    keys: invitationsOf(world, person.id).map(({ code, usedBy, usedAt }) => ({
      code,
      used: usedBy !== undefined,
      usedBy,
      usedAt,
    })),
    isAdmin: person.isAdmin,
    invitedBy: person.invitedBy,
  })),

  generateInviteKeys: sessionRequest(
    { count: between(1, 100) },
    ({ count }, { backend: { world }, person }) => {
      if (!person.isAdmin) return { ...refusal('FORBIDDEN'), error: 'FORBIDDEN' };
      return {
        status: true,
        codes: makeInvitations(world, person.id, count).map(({ code }) => code),
      };
    },
  ),
};
