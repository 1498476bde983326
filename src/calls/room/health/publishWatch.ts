/** Whether what this device sends into the room still leaves it, judged by the bytes sent so far. */
export interface PublishWatchState {
  health: 'unknown' | 'idle' | 'sending' | 'stalled';
  /** When the bytes last rose or began anew. */
  since: number;
  /** -1 before the first look. */
  lastBytes: number;
  /** Without it, standing bytes mean nothing. */
  everSent: boolean;
}

interface PublishSample {
  bytesSent: number;
  /** The microphone is on: whoever is silent on purpose isn't missed. */
  publishing: boolean;
  at: number;
}

export const INITIAL_PUBLISH_WATCH: PublishWatchState = {
  health: 'unknown',
  since: 0,
  lastBytes: -1,
  everSent: false,
};

export const PUBLISH_SAMPLE_MS = 2000;
const STALL_GRACE_MS = 6000;
const REPAIR_COOLDOWN_MS = 15_000;

export const observePublish = (
  state: PublishWatchState,
  { bytesSent, publishing, at }: PublishSample,
): PublishWatchState => {
  const { health, lastBytes, everSent } = state;
  const anew = { since: at, lastBytes: bytesSent, everSent };
  if (!publishing) return { ...anew, health: 'idle' };
  if (lastBytes < 0 || bytesSent < lastBytes) return { ...anew, health: 'unknown' };
  if (bytesSent > lastBytes) return { ...anew, health: 'sending', everSent: true };
  const since = health === 'unknown' && state.since === 0 ? at : state.since;
  const isStalled = health === 'stalled' || at - since >= STALL_GRACE_MS;
  if (!everSent) return { ...state, since, health: 'unknown' };
  return { ...state, since, health: isStalled ? 'stalled' : 'sending' };
};

interface Repair {
  state: PublishWatchState;
  reconnecting: boolean;
  lastRepairAt: number | null;
  at: number;
}

export const dueForRepair = ({ state, reconnecting, lastRepairAt, at }: Repair) =>
  !reconnecting &&
  state.health === 'stalled' &&
  (lastRepairAt === null || at - lastRepairAt >= REPAIR_COOLDOWN_MS);

export const publishNotice = ({ health }: PublishWatchState, reconnecting: boolean) => {
  if (reconnecting) return 'Переподключаемся…';
  return health === 'stalled' ? 'Вас не слышно — восстанавливаем связь' : null;
};
