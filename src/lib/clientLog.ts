import {
  buildCallEvent,
  buildErrorEvent,
  buildFunnelEvent,
  buildImageEvent,
  buildPerfEvent,
  buildUploadEvent,
} from '@/lib/clientLogEvents';
import {
  applyOutcome,
  canSendNow,
  classifyResponse,
  DEFAULT_LIMITS,
  enqueue,
  initialState,
  type ClientLogEvent,
} from '@/lib/clientLogQueue';
import { config } from '@/lib/config';
import { getPlatform } from '@/lib/device';

type TokenGetter = () => string | null | undefined;
type BaseFields = Pick<ClientLogEvent, 'appVersion' | 'platform'>;

/** One run of the log: what was captured since `initClientLog`, and its way to the server. */
class ClientLog {
  private state = initialState();
  private timer?: ReturnType<typeof setTimeout>;
  private sending = false;

  constructor(
    private readonly getToken: TokenGetter,
    private readonly base: BaseFields,
  ) {}

  add(event: ClientLogEvent) {
    // An event that JSON can't carry would hold up the others for ever: let it fail here.
    JSON.stringify(event);
    this.state = enqueue(this.state, { ...event, ...this.base }, DEFAULT_LIMITS);
    this.schedule(0);
  }

  stop() {
    clearTimeout(this.timer);
    this.state = { ...initialState(), disabled: true };
  }

  private schedule(delay: number) {
    if (this.timer || this.state.disabled || !this.state.queue.length) return;
    this.timer = setTimeout(
      () => {
        this.timer = undefined;
        void this.flush();
      },
      Math.max(0, delay),
    );
  }

  private async flush() {
    const [event] = this.state.queue;
    if (!event || this.sending) return;
    if (!canSendNow(this.state, Date.now())) return this.schedule(this.untilRetry());
    const token = this.getToken();
    if (!token) return this.schedule(DEFAULT_LIMITS.retryMs);

    this.sending = true;
    const outcome = await post(event, token);
    this.sending = false;
    this.state = applyOutcome(this.state, outcome, DEFAULT_LIMITS, Date.now());
    this.schedule(this.untilRetry());
  }

  private untilRetry() {
    return this.state.backoffUntil - Date.now();
  }
}

const post = async (event: ClientLogEvent, token: string) => {
  try {
    const response = await fetch(config.clientLogUrl, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` },
      body: JSON.stringify(event),
    });
    return classifyResponse(response.status);
  } catch {
    return 'retry';
  }
};

let log = new ClientLog(() => null, {});

/** Starts the log afresh; events captured earlier are dropped. They wait while there is no token. */
export const initClientLog = (getToken: TokenGetter) => {
  log.stop();
  log = new ClientLog(getToken, { appVersion: config.clientVersion, platform: getPlatform() });
};

/** Reporting a failure must never cause one. */
const capture =
  <Args extends unknown[]>(build: (...args: Args) => ClientLogEvent) =>
  (...args: Args) => {
    try {
      log.add(build(...args));
    } catch {
      // Nothing is left to report it to.
    }
  };

export const captureError = capture((error: unknown, area: string = 'uncaught') =>
  buildErrorEvent(error, area),
);
export const captureImageError = capture(buildImageEvent);
export const captureUploadDiag = capture(buildUploadEvent);
export const captureCallDiag = capture(buildCallEvent);
export const capturePerf = capture(buildPerfEvent);
export const captureInviteFunnel = capture(buildFunnelEvent);
