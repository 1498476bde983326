import type { AuthPhase } from '@/session/slice';

/** Where a signed-in user waits until the server lets them in; null when nothing holds them. */
export const authHold = (phase: AuthPhase) => {
  switch (phase) {
    case 'inviteRequired':
      return { href: '/(auth)/invite', segment: 'invite' };
    case 'phoneRequired':
      return { href: '/(auth)/phone-required', segment: 'phone-required' };
    default:
      return null;
  }
};
