import { callTimeText, statusLine } from './callTexts';
import { newCall } from '../callRecord';
import type { CallRecord } from '../types';

const GRANT = { url: 'ws://media', token: 't', expiresAt: null };

test.each<[Partial<CallRecord>, caller: string | null, time: string, line: string]>([
  [{ phase: 'incoming' }, 'Анна', '', 'Входящий аудиозвонок'],
  [{ phase: 'incoming', media: 'video' }, 'Анна', '', 'Входящий видеозвонок'],
  [{ phase: 'incoming', chatType: 'group' }, 'Анна', '', 'Анна звонит'],
  [{ phase: 'incoming', chatType: 'group' }, null, '', 'Групповой звонок'],
  [{ phase: 'outgoing' }, null, '', 'Соединение…'],
  [{ phase: 'outgoing', peerRinging: true }, null, '', 'Звонок…'],
  [{ phase: 'active' }, null, '', 'Соединение медиа… · SFU'],
  [{ phase: 'active', grant: GRANT }, null, '0:07', '0:07 · SFU'],
  [{ phase: 'active', mediaMode: 'p2p' }, null, '', 'P2P'],
  [{ phase: 'active', mediaMode: 'p2p' }, null, '1:05', '1:05 · P2P'],
  [
    { phase: 'active', mediaMode: 'p2p', p2pFellBack: true, p2pFallbackReason: 'timeout' },
    null,
    '',
    'Соединение медиа… · SFU (fallback: timeout)',
  ],
  [
    { phase: 'active', mediaMode: 'p2p', p2pFellBack: true, grant: GRANT },
    null,
    '0:00',
    '0:00 · SFU (fallback: ?)',
  ],
  [{ phase: 'ended', grant: GRANT }, null, '', 'Звонок завершён'],
])('%j of %s after %s: %s', (fields, caller, time, line) => {
  const essentials = { callId: 'a', media: 'audio', chatType: 'user', chatId: 7, seq: 1 } as const;
  const call = newCall({ ...essentials, phase: 'active', ...fields });
  expect(statusLine(call, caller, time)).toBe(line);
});

test.each([
  [-5000, '0:00'],
  [999, '0:00'],
  [65_000, '1:05'],
  [3_599_999, '59:59'],
  [3_725_000, '1:02:05'],
])('%i ms are %s', (ms, text) => expect(callTimeText(ms)).toBe(text));
