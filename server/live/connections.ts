import { setTimeout as sleep } from 'node:timers/promises';

import type { Socket } from 'socket.io';

import type { Backend } from '../backend';
import type { Chat, Person } from '../world/records';

export interface ServerEvent {
  type: string;
  data?: unknown;
  [field: string]: unknown;
}

/** One device on the line. */
export class Connection {
  /** Conversations whose typing marks it wants. */
  readonly typingIn = new Set<string>();
  /** Open conversations: typing marks, and for channels and comments all events without membership. */
  readonly rooms = new Set<string>();
  /** People whose presence it wants. */
  readonly watched = new Set<number>();
  /** The last one that it was told is free. */
  offeredHandle?: string;
  tokenTimer?: ReturnType<typeof setTimeout>;

  /** What stands in one of them keeps its order. */
  private readonly lines = new Map<string, Promise<void>>();

  constructor(
    readonly socket: Socket,
    /** The installation that it comes from. */
    readonly uuid: string,
    private readonly backend: Pick<Backend, 'faults' | 'habits' | 'complain'>,
    /** Nobody on an anonymous connection, and while a gate is closed. */
    readonly person?: Person,
    /** Why its requests are refused. */
    readonly refusal = 'UNAUTHORIZED',
  ) {}

  push(event: ServerEvent) {
    const { habits } = this.backend;
    const line = habits.lineOf(event);
    for (const told of habits.events(event)) {
      const emit = () => this.socket.emit('message', told);
      this.send(event.type, emit, line, habits.eventDelayMs(event));
    }
  }

  /** Keeps the order of what is sent, however slow the line is made. */
  send(type: string, emit: () => void, line = '', delayMs = 0) {
    const { faults, complain } = this.backend;
    const due = Date.now() + faults.latencyMs + delayMs;
    const earlier = this.lines.get(line) ?? Promise.resolve();
    const sent = earlier.then(async () => {
      const left = due - Date.now();
      if (left > 0) await sleep(left, undefined, { ref: false });
      if (faults.isRepeated(type)) this.twice(emit);
      else emit();
    });
    // What can't be written holds up nothing behind it.
    this.lines.set(
      line,
      sent.catch((error: Error) => complain(`${type}: ${error.stack}`)),
    );
  }

  /** Resolves once all has left that is on its way now. */
  async delivered() {
    await Promise.all(this.lines.values());
  }

  close() {
    void this.delivered().then(() => this.socket.disconnect(true));
  }

  /** On the wire, since the library itself never answers a request a second time. */
  private twice(emit: () => void) {
    const { conn } = this.socket;
    const write = conn.write;
    conn.write = (...packet) => {
      write.apply(conn, packet);
      return write.apply(conn, packet);
    };
    emit();
    conn.write = write;
  }
}

export class Connections {
  readonly all = new Set<Connection>();

  of(userId: number) {
    return [...this.all].filter(({ person }) => person?.id === userId);
  }

  push(userId: number, event: ServerEvent, except?: Connection) {
    for (const connection of this.of(userId)) if (connection !== except) connection.push(event);
  }

  async delivered() {
    await Promise.all([...this.all].map((connection) => connection.delivered()));
  }

  /** To everybody who gets the chat's events. */
  tell(chat: Chat, event: ServerEvent) {
    for (const connection of this.audienceOf(chat)) connection.push(event);
  }

  /** Everybody who gets the chat's events, with the person who looks at it. */
  audienceOf(chat: Chat) {
    const isOpen = chat.type === 'channel' || chat.type === 'external-resource';
    return [...this.all].filter(
      (connection): connection is Connection & { person: Person } =>
        connection.person !== undefined &&
        (chat.members.has(connection.person.id) || (isOpen && connection.rooms.has(chat.key))),
    );
  }
}
