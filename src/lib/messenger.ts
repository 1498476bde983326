import { io, type Socket } from 'socket.io-client';

import { config } from '@/lib/config';
import { getDeviceUuid, getPlatform } from '@/lib/device';
import { type Repeatable, RequestsUnderWay } from '@/lib/requestsUnderWay';

export const EMIT_TIMEOUT_MS = 15_000;

const SESSION_PROTOCOL = 2;

type Transport = 'websocket' | 'polling';

/**
 * How long a connection may take to open. Some networks swallow WebSockets without a word, and there
 * polling has to get its turn soon.
 */
const PATIENCE_MS = { websocket: 5000, polling: 15_000 };

type Handler = (...args: unknown[]) => void;

interface Handshake {
  uuid: string;
  platform: string;
  version: string;
  /** Only on a signed-in connection, and `proto` with it. */
  token?: string;
  proto?: number;
}

interface Waiting {
  resolve(): void;
  reject(error: unknown): void;
}

/**
 * The one connection to the realtime server. Its listeners and requests outlive every socket; whoever
 * replaces one, the listeners hear a disconnect and a connect.
 */
export class MessengerClient {
  socket: Socket | null = null;
  token: string | null = null;
  readonly listeners = new Map<string, Set<Handler>>();

  /** Callers whose connection hasn't opened yet; they all learn the fate of the latest attempt. */
  private waiting: Waiting[] = [];
  private attempt = 0;
  private isAnonymous = false;
  private returnTimer?: ReturnType<typeof setTimeout>;
  private readonly requests = new RequestsUnderWay();
  /** The one that worked last; from polling, the library moves up to a WebSocket where it can. */
  private firstTransport: Transport = 'websocket';

  getToken() {
    return this.token;
  }

  /** The token with which the open connection was made; none while offline or signed out. */
  getConnectedToken() {
    return this.socket?.connected ? (handshakeOf(this.socket).token ?? null) : null;
  }

  /** The library's next reconnection presents the new token. */
  updateToken(token: string) {
    this.token = token;
    if (this.socket) handshakeOf(this.socket).token = token;
  }

  isConnected() {
    return this.socket?.connected ?? false;
  }

  url() {
    return config.socketUrl + config.socketNamespace;
  }

  async baseAuth(): Promise<Handshake> {
    return {
      uuid: await getDeviceUuid(),
      platform: getPlatform(),
      version: config.clientVersion,
    };
  }

  connect(auth: Handshake): Promise<void> {
    const opened = this.nextAttempt(auth);
    this.open(auth);
    return opened;
  }

  /** Joins an attempt that is under way: a new one would only begin its wait again. */
  connectAnonymous() {
    return this.isAnonymous && this.isOpening() ? this.untilOpen() : this.connectWith({});
  }

  authenticated(token: string) {
    this.token = token;
    return this.connectWith({ token, proto: SESSION_PROTOCOL });
  }

  disconnect() {
    this.attempt += 1;
    const error = new Error('Messenger: disconnected');
    this.requests.abandon(error);
    this.close();
    this.settle(error);
  }

  logout() {
    this.token = null;
    this.disconnect();
  }

  /**
   * Resolves to whatever the server answers; judging it is the caller's business. When the connection
   * breaks meanwhile, what bears repeating goes out again over the next one. Everything else fails at once, since
   * the server may have carried it out.
   */
  async emit(
    event: string,
    payload: unknown,
    timeoutMs = EMIT_TIMEOUT_MS,
    isRepeatable: Repeatable = false,
  ): Promise<unknown> {
    if (!this.socket) throw new Error('Messenger: socket not connected');
    return this.requests.ask(event, payload, timeoutMs, isRepeatable);
  }

  send(event: string, payload: unknown) {
    if (this.socket) this.requests.tell(event, payload);
  }

  /** Larger ones are refused in the server's place. */
  canCarry(payload: unknown) {
    return this.requests.canCarry(payload);
  }

  on(event: string, handler: Handler) {
    const handlers = this.listeners.get(event) ?? new Set();
    this.listeners.set(event, handlers);
    if (!handlers.has(handler)) {
      handlers.add(handler);
      this.socket?.on(event, handler);
    }
    return () => this.off(event, handler);
  }

  off(event: string, handler: Handler) {
    this.listeners.get(event)?.delete(handler);
    this.socket?.off(event, handler);
  }

  private connectWith(session: Pick<Handshake, 'token' | 'proto'>) {
    const opened = this.nextAttempt(session);
    const attempt = this.attempt;
    const unlessReplaced = (step: () => void) => attempt === this.attempt && step();
    this.baseAuth().then(
      (base) => unlessReplaced(() => this.open({ ...base, ...session })),
      (error) => unlessReplaced(() => this.settle(error)),
    );
    return opened;
  }

  private nextAttempt({ token }: { token?: string }) {
    this.attempt += 1;
    this.isAnonymous = !token;
    return this.untilOpen();
  }

  private untilOpen() {
    return new Promise<void>((resolve, reject) => this.waiting.push({ resolve, reject }));
  }

  /** False while the library pauses between two tries. */
  private isOpening() {
    const state = this.socket?.io.engine.readyState;
    return !this.isConnected() && (this.waiting.length > 0 || !!state?.startsWith('open'));
  }

  private settle(error?: unknown) {
    const waiting = this.waiting;
    this.waiting = [];
    for (const { resolve, reject } of waiting) {
      if (error) reject(error);
      else resolve();
    }
  }

  private open(handshake: Handshake) {
    this.close();
    const attempt = this.attempt;
    const socket = io(this.url(), {
      transports: this.transports(),
      timeout: PATIENCE_MS[this.firstTransport],
      // Without it the library never gets to polling where WebSockets are blocked.
      tryAllTransports: true,
      // The library would keep its first connection, token and all, for the life of the process.
      forceNew: true,
      // One record for both, so that a renewed token changes in both.
      auth: handshake,
      query: handshake as object,
    });
    this.socket = socket;

    socket.on('connect_error', forgetAddress);
    socket.on('disconnect', (_reason, details) => {
      forgetAddress(details);
      this.requests.connectionLost(true);
    });
    for (const [event, handlers] of this.listeners) {
      for (const handler of handlers) socket.on(event, handler);
    }
    socket.on('connect', () => {
      // Once all who wait for a connection have asked anew: what they ask needn't go out twice.
      setTimeout(() => socket.connected && this.requests.connectionOpened(socket));
    });
    const settle = (error?: unknown) => attempt === this.attempt && this.settle(error);
    socket.on('connect', () => {
      const { engine } = socket.io;
      this.beginWith(engine.transport.name as Transport, socket);
      engine.once('upgrade', () => this.beginWith('websocket', socket));
      settle();
    });
    socket.on('connect_error', (error) => {
      const isSilent = error.message === 'timeout';
      const isPollingNext = isSilent && this.firstTransport === 'websocket';
      if (isSilent) this.beginWith(isPollingNext ? 'polling' : 'websocket', socket);
      // It may well get through, so whoever waits needn't give up.
      if (!isPollingNext) settle(error);
    });
    this.comeBackTo(socket);
  }

  private transports(): Transport[] {
    return this.firstTransport === 'websocket'
      ? ['websocket', 'polling']
      : ['polling', 'websocket'];
  }

  /** From the next connection on. */
  private beginWith(transport: Transport, { io }: Socket) {
    this.firstTransport = transport;
    io.opts.transports = this.transports();
    io.timeout(PATIENCE_MS[transport]);
  }

  /** Covers the cases in which the library would leave the client offline. */
  private comeBackTo(socket: Socket) {
    const manager = socket.io;
    let refusals = 0;
    const comeBack = () => {
      // While active, the library tries again by itself; after a word from the server it doesn't.
      if (socket.active || socket !== this.socket) return;
      const delay = manager.reconnectionDelay() * 2 ** refusals++ * (0.5 + Math.random());
      const limit = manager.reconnectionDelayMax();
      this.returnTimer = setTimeout(() => socket.connect(), Math.min(delay, limit));
    };
    socket.on('connect', () => (refusals = 0));
    socket.on('disconnect', comeBack);
    socket.on('connect_error', comeBack);
  }

  private close() {
    clearTimeout(this.returnTimer);
    const { socket } = this;
    this.socket = null;
    if (!socket) return;
    const wasOpen = socket.connected;
    socket.off();
    socket.disconnect();
    if (!wasOpen) return;
    this.requests.connectionLost(false);
    for (const handler of this.listeners.get('disconnect') ?? []) handler('io client disconnect');
  }
}

const handshakeOf = (socket: Socket) => socket.auth as Handshake;

/** The library attaches the request to its errors, and the request's address holds the token. */
const forgetAddress = (details: unknown) => {
  if (details instanceof Object)
    Object.assign(details, { description: undefined, context: undefined });
};

export const Messenger = new MessengerClient();
