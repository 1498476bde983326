/** The words of the call screen. */
import { formatLongClock } from '@/ui/format/time';

import { isDirect } from '../callRecord';
import type { CallRecord } from '../types';

/** The call's sound and picture have a way to travel. */
export const hasMedia = (call: CallRecord) => call.grant !== null || isDirect(call);

export const callTimeText = (elapsedMs: number) => formatLongClock(elapsedMs / 1000);

const phaseText = (call: CallRecord) => {
  switch (call.phase) {
    case 'incoming':
      return call.media === 'video' ? 'Входящий видеозвонок' : 'Входящий аудиозвонок';
    case 'outgoing':
      return call.peerRinging ? 'Звонок…' : 'Соединение…';
    case 'active':
      return hasMedia(call) ? '' : 'Соединение медиа…';
    case 'ended':
      return 'Звонок завершён';
  }
};

/** Which way sound and picture go. */
const transportMark = (call: CallRecord) => {
  if (call.phase !== 'active') return '';
  if (isDirect(call)) return 'P2P';
  return call.p2pFellBack ? `SFU (fallback: ${call.p2pFallbackReason || '?'})` : 'SFU';
};

export const statusLine = (call: CallRecord, callerName: string | null, timeText: string) => {
  const isGroupRing = call.phase === 'incoming' && call.chatType === 'group';
  const groupRing = callerName ? `${callerName} звонит` : 'Групповой звонок';
  const base = timeText || (isGroupRing ? groupRing : phaseText(call));
  return [base, transportMark(call)].filter(Boolean).join(' · ');
};
