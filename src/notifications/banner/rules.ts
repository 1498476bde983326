import { isRecord } from '@/lib/readers';

interface Circumstances {
  isOwn?: boolean;
  muted?: boolean;
  /** The chat is in front. */
  isFocused?: boolean;
  inCall?: boolean;
  silentCallLine?: boolean;
}

export const shouldShowInAppBanner = (circumstances: Circumstances) =>
  !Object.values(circumstances).includes(true);

const MISSED_OUTCOMES: unknown[] = ['missed', 'cancelled', 'busy'];

/** The line about a call that was answered, or turned down, is no news to anybody. */
export const isSilentCallLine = (attachments: unknown) => {
  const list: unknown[] = Array.isArray(attachments) ? attachments : [];
  const call = list.filter(isRecord).find(({ type }) => type === 'call');
  return typeof call?.outcome === 'string' && !MISSED_OUTCOMES.includes(call.outcome);
};
