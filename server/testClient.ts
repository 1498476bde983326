import { randomUUID } from 'node:crypto';

import { io } from 'socket.io-client';

import type { ServerEvent } from './live/connections';
import type { LocalServer } from './start';

/** On a busy machine a second is soon over. */
const PATIENCE_MS = 15_000;

/** A bare client of the protocol, for tests: it shows what is on the wire and adds nothing. */
export class TestClient {
  readonly events: ServerEvent[] = [];
  readonly socket;

  constructor({ url }: LocalServer, token?: string, uuid: string = randomUUID()) {
    const handshake = {
      uuid,
      platform: 'android',
      version: '1.0.0',
      ...(token && { token, proto: 2 }),
    };
    this.socket = io(`${url}/messenger`, {
      transports: ['websocket'],
      forceNew: true,
      reconnectionDelay: 10,
      auth: handshake,
      query: handshake,
    });
    this.socket.on('message', (event: ServerEvent) => this.events.push(event));
  }

  /** The reply, whatever its form. */
  ask<Reply = Record<string, unknown>>(type: string, fields: object = {}): Promise<Reply> {
    return this.socket.timeout(PATIENCE_MS).emitWithAck('message', { type, ...fields });
  }

  askSignIn<Reply = Record<string, unknown>>(type: string, fields: object): Promise<Reply> {
    return this.socket.timeout(PATIENCE_MS).emitWithAck('auth', { type, ...fields });
  }

  tell(type: string, fields: object = {}) {
    this.socket.emit('message', { type, ...fields });
  }

  /** Takes the first event of the type that nobody took yet, waiting for it if need be. */
  async next<Data = Record<string, unknown>>(type: string): Promise<ServerEvent & { data: Data }> {
    for (let waited = 0; waited < PATIENCE_MS; waited += 10) {
      const found = this.events.findIndex((event) => event.type === type);
      if (found >= 0) return this.events.splice(found, 1)[0] as ServerEvent & { data: Data };
      await new Promise((resolve) => setTimeout(resolve, 10));
    }
    throw new Error(`No "${type}"; there are ${this.events.map((event) => event.type).join(', ')}`);
  }

  close() {
    this.socket.disconnect();
  }
}
