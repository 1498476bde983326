import { io, type Socket } from 'socket.io-client';

import { config } from '@/lib/config';
import { getDeviceUuid, getPlatform } from '@/lib/device';

export const EMIT_TIMEOUT_MS = 15_000;

const SESSION_PROTOCOL = 2;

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

/** The one connection to the realtime server. Its listeners outlive every socket. */
export class MessengerClient {
  socket: Socket | null = null;
  token: string | null = null;
  readonly listeners = new Map<string, Set<Handler>>();

  /** Callers whose connection hasn't opened yet; they all learn the fate of the latest attempt. */
  private waiting: Waiting[] = [];
  private attempt = 0;
  private returnTimer?: ReturnType<typeof setTimeout>;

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
    const opened = this.nextAttempt();
    this.open(auth);
    return opened;
  }

  connectAnonymous() {
    return this.connectWith({});
  }

  authenticated(token: string) {
    this.token = token;
    return this.connectWith({ token, proto: SESSION_PROTOCOL });
  }

  disconnect() {
    this.attempt += 1;
    this.close();
    this.settle(new Error('Messenger: disconnected'));
  }

  logout() {
    this.token = null;
    this.disconnect();
  }

  /** Resolves to whatever the server answers; judging it is the caller's business. */
  async emit(event: string, payload: unknown, timeoutMs = EMIT_TIMEOUT_MS): Promise<unknown> {
    if (!this.socket) throw new Error('Messenger: socket not connected');
    return this.socket.timeout(timeoutMs).emitWithAck(event, payload);
  }

  send(event: string, payload: unknown) {
    this.socket?.emit(event, payload);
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
    const opened = this.nextAttempt();
    const attempt = this.attempt;
    const unlessReplaced = (step: () => void) => attempt === this.attempt && step();
    this.baseAuth().then(
      (base) => unlessReplaced(() => this.open({ ...base, ...session })),
      (error) => unlessReplaced(() => this.settle(error)),
    );
    return opened;
  }

  private nextAttempt() {
    this.attempt += 1;
    return new Promise<void>((resolve, reject) => this.waiting.push({ resolve, reject }));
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
      transports: ['websocket', 'polling'],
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
    socket.on('disconnect', (_reason, details) => forgetAddress(details));
    for (const [event, handlers] of this.listeners) {
      for (const handler of handlers) socket.on(event, handler);
    }
    const settle = (error?: unknown) => attempt === this.attempt && this.settle(error);
    socket.on('connect', () => settle());
    socket.on('connect_error', settle);
    this.keepTrying(socket);
  }

  /** Covers the cases in which the library would leave the client offline. */
  private keepTrying(socket: Socket) {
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
    socket.on('connect_error', (error) => {
      // Some networks swallow WebSockets without a word; then the time runs out before polling's turn.
      if (error.message === 'timeout') manager.opts.transports?.reverse();
      comeBack();
    });
  }

  private close() {
    clearTimeout(this.returnTimer);
    this.socket?.off();
    this.socket?.disconnect();
    this.socket = null;
  }
}

const handshakeOf = (socket: Socket) => socket.auth as Handshake;

/** The library attaches the request to its errors, and the request's address holds the token. */
const forgetAddress = (details: unknown) => {
  if (details instanceof Object)
    Object.assign(details, { description: undefined, context: undefined });
};

export const Messenger = new MessengerClient();
