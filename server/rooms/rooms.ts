import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Duplex } from 'node:stream';

import { Grants } from './grants';
import type * as Joining from './joining';
import type { Room } from './room';

const PATH = '/rtc/';
const JOIN_PATH = `${PATH}v1`;

/** The media server for calls: whoever is in the same room hears and sees the others. */
export class Rooms {
  /** Those with somebody in them, by the call's id. */
  readonly open = new Map<string, Room>();
  readonly grants = new Grants();
  /** Lines that are said to be worse than they are, by person. */
  readonly qualities = new Map<number, keyof typeof Joining.QUALITIES>();
  private joining?: Promise<typeof Joining>;
  private downUntil = 0;

  constructor(private readonly complain: (error: Error) => void) {}

  isFor({ url = '' }: IncomingMessage) {
    return url.startsWith(PATH);
  }

  private grantOf({ url = '' }: IncomingMessage) {
    const { searchParams } = new URL(url, 'http://here');
    return this.grants.read(searchParams.get('access_token') ?? '');
  }

  /** A client whose socket was refused asks here for the reason. */
  answer(request: IncomingMessage, response: ServerResponse) {
    if (this.isDown) request.destroy();
    else response.writeHead(this.grantOf(request) ? 200 : 401).end();
  }

  /** For a request to join that arrives as a WebSocket. */
  async connect(...line: [IncomingMessage, Duplex, Buffer]) {
    const [request, socket] = line;
    if (this.isDown) return void socket.destroy();
    const grant = this.grantOf(request);
    if (!grant || !request.url?.startsWith(JOIN_PATH)) {
      socket.end('HTTP/1.1 401 Unauthorized\r\n\r\n');
      return;
    }
    this.joining ??= import('./joining').then((joining) => {
      joining.begin();
      return joining;
    });
    try {
      (await this.joining).letIn(this, grant, line, this.complain);
    } catch (error) {
      this.complain(error as Error);
      socket.destroy();
    }
  }

  private get isDown() {
    return Date.now() < this.downUntil;
  }

  /** As if its process had died and come back: nobody is told. */
  restart(downMs: number) {
    this.downUntil = Date.now() + downMs;
    const all = [...this.open.values()].flatMap(({ peers }) => [...peers.values()]);
    for (const { socket } of all) socket.terminate();
    for (const peer of all) peer.drop();
  }

  /** Of all devices and rooms. */
  peersOf(userId: number) {
    const all = [...this.open.values()].flatMap(({ peers }) => [...peers.values()]);
    return all.filter(({ userId: id }) => id === userId);
  }

  private peer(room: string, identity: string) {
    return this.open.get(room)?.peers.get(identity);
  }

  mute(room: string, identity: string) {
    this.peer(room, identity)?.mute();
  }

  /** They need a new grant to come back. */
  async remove(room: string, identity: string) {
    this.grants.revoke(room, identity);
    const joined = this.open.get(room);
    if (joined) (await this.joining)?.remove(joined, identity);
  }

  /** Sends everybody out. */
  async end(room: string) {
    const joined = this.open.get(room);
    if (joined) (await this.joining)?.closeAll([joined], 'ended');
  }

  async close() {
    const joining = await this.joining;
    joining?.closeAll(this.open.values(), 'shutdown');
    joining?.end();
  }
}
