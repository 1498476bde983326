/** The rules of the client log's queue: what is held, what is dropped, when to send again. */
export interface ClientLogEvent {
  level: 'error' | 'warn' | 'info';
  /** The part of the app that reports. */
  area: string;
  message: string;
  context?: object;
  stack?: string;
  appVersion?: string;
  platform?: string;
}

interface QueueState {
  queue: readonly ClientLogEvent[];
  /** How many events of each dedup key were queued in this run; never goes down. */
  seen: Readonly<Record<string, number>>;
  disabled: boolean;
  /** Nothing is sent before this time, in ms. */
  backoffUntil: number;
}

type SendOutcome = 'accepted' | 'drop' | 'disable' | 'backoff' | 'retry';

export const DEFAULT_LIMITS = {
  maxQueue: 50,
  maxPerKey: 5,
  backoffMs: 60_000,
  retryMs: 5000,
};

type Limits = typeof DEFAULT_LIMITS;

export const initialState = (): QueueState => ({
  queue: [],
  seen: {},
  disabled: false,
  backoffUntil: 0,
});

const dedupKey = ({ area, message }: ClientLogEvent) => `${area}\u0000${message}`;

export const enqueue = (state: QueueState, event: ClientLogEvent, limits: Limits): QueueState => {
  const key = dedupKey(event);
  const seen = state.seen[key] ?? 0;
  if (state.disabled || seen >= limits.maxPerKey) return state;
  return {
    ...state,
    seen: { ...state.seen, [key]: seen + 1 },
    queue: [...state.queue, event].slice(-limits.maxQueue),
  };
};

export const classifyResponse = (status: number): SendOutcome => {
  if (status >= 200 && status < 300) return 'accepted';
  if (status === 404) return 'disable';
  if (status === 429) return 'backoff';
  return status >= 500 ? 'retry' : 'drop';
};

export const applyOutcome = (
  state: QueueState,
  outcome: SendOutcome,
  limits: Limits,
  now: number,
): QueueState => {
  switch (outcome) {
    case 'accepted':
    case 'drop':
      return { ...state, queue: state.queue.slice(1), backoffUntil: 0 };
    case 'disable':
      return { ...state, queue: [], disabled: true };
    case 'backoff':
      return { ...state, backoffUntil: now + limits.backoffMs };
    case 'retry':
      return { ...state, backoffUntil: now + limits.retryMs };
  }
};

export const canSendNow = (state: QueueState, now: number) =>
  !state.disabled && state.queue.length > 0 && now >= state.backoffUntil;
