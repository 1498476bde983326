import { asFlag, asListOf, asNumber, asOpenRecord, asText, type Reader } from '@/lib/readers';
import { request, type Outcome } from '@/lib/request';
import { untilLearnt } from '@/lib/untilAnswered';
import type { Change } from '@/store/change';
import type { AppThunk } from '@/store/types';
import type { Asked } from '@/store/useAnswer';

/** A device on which the user is signed in. */
export interface DeviceSession {
  /** The installation's id. */
  uuid: string;
  platform: string;
  version: string;
  /** The device in hand. */
  current: boolean;
  /** In milliseconds, unlike all other times. */
  lastSeen: number;
  ip: string;
}

const asFields = asOpenRecord(
  {
    uuid: asText,
    platform: asText,
    version: asText,
    current: asFlag,
    lastSeen: asNumber,
    ip: asText,
  },
  'uuid',
);

const UNKNOWN = { platform: '', version: '', current: false, lastSeen: 0, ip: '' };

const asSession: Reader<DeviceSession> = (value) => {
  const fields = asFields(value);
  return fields && { ...UNKNOWN, ...fields };
};

export const loadSessions = (): AppThunk<Promise<Asked<DeviceSession[]>>> => async () => {
  const { raw, decided } = await request('getSessions');
  return { answer: asListOf(asSession)(raw) ?? null, decided };
};

/** Only this word confirms an end, beside the refusal to end a session twice. */
const confirmEnd = ({ ok, raw, ...outcome }: Outcome): Outcome => ({
  ...outcome,
  raw,
  ok: ok && (raw === 'ok' || outcome.fields.status === false),
});

export const revokeSession =
  (uuid: string): Change =>
  async () =>
    confirmEnd(await request('revokeSession', { uuid }));

/** When nobody answers, the list tells. A second try could end the session of a device that has signed in since. */
export const revokeOtherSessions = (): Change => async (dispatch) => {
  const outcome = confirmEnd(await request('revokeOtherSessions'));
  if (!outcome.unheard) return outcome;
  const sessions = await untilLearnt(async () => {
    const asked = await dispatch(loadSessions());
    return asked?.answer ?? (asked?.decided ? [] : undefined);
  });
  return { ...outcome, ok: !!sessions?.length && sessions.every(({ current }) => current) };
};
