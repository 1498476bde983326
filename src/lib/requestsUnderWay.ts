import type { Socket } from 'socket.io-client';

import { isEqual } from '@/lib/isEqual';

interface Request {
  event: string;
  payload: unknown;
  /** It only asks, so that sending it twice does no harm. */
  isRead: boolean;
  isSent: boolean;
  /** Missing where nobody waits for an answer. */
  settle?(error: Error | null, reply?: unknown): void;
}

/** What the app wants from the server and hasn't got yet, whichever connection carries it. */
export class RequestsUnderWay {
  /** In the order in which they go out. */
  private readonly requests = new Set<Request>();
  /** Only while it is open. */
  private socket: Socket | null = null;

  ask(event: string, payload: unknown, timeoutMs: number, isRead: boolean) {
    return new Promise<unknown>((resolve, reject) => {
      const earlier = isRead ? this.takeWaiting(payload) : undefined;
      const settle: Request['settle'] = (error, reply) => {
        clearTimeout(timer);
        this.requests.delete(request);
        if (error) reject(error);
        else resolve(reply);
        earlier?.settle?.(error, reply);
      };
      const request = { event, payload, isRead, isSent: false, settle };
      const timer = setTimeout(() => settle(new Error('operation has timed out')), timeoutMs);
      this.requests.add(request);
      this.send();
    });
  }

  tell(event: string, payload: unknown) {
    this.requests.add({ event, payload, isRead: false, isSent: false });
    this.send();
  }

  connectionOpened(socket: Socket) {
    this.socket = socket;
    this.send();
  }

  connectionLost() {
    this.socket = null;
    for (const request of this.requests) {
      if (!request.isSent) continue;
      if (request.isRead) request.isSent = false;
      // The server may have carried it out.
      else request.settle?.(new Error('connection lost'));
    }
  }

  /** Nobody is there any more for whom the answers would be. */
  abandon(error: Error) {
    for (const { settle } of this.requests) settle?.(error);
    this.requests.clear();
  }

  /** Who asks the same again before it has gone out gets one answer for both. */
  private takeWaiting(payload: unknown) {
    for (const request of this.requests) {
      if (request.isSent || !request.isRead || !isEqual(request.payload, payload)) continue;
      this.requests.delete(request);
      return request;
    }
  }

  private send() {
    for (const request of this.requests) {
      const { socket } = this;
      if (!socket) return;
      if (request.isSent) continue;
      const { event, payload, settle } = request;
      if (settle) socket.emit(event, payload, (reply: unknown) => settle(null, reply));
      else socket.emit(event, payload);
      // After a sleep, the library notices only here that the connection is dead.
      if (socket.sendBuffer.length) {
        socket.sendBuffer = [];
        return;
      }
      request.isSent = true;
      if (!settle) this.requests.delete(request);
    }
  }
}
