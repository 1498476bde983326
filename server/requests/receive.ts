import type { Backend } from '../backend';
import type { Connection } from '../live/connections';
import { Malformed } from './check';
import { onAuth, onMessage } from './index';
import { refusal, type RequestType } from './request';

type Acknowledge = (reply: unknown) => void;

export const serveRequests = (backend: Backend, connection: Connection) => {
  const { socket, person } = connection;
  socket.on('auth', (payload: unknown, acknowledge?: Acknowledge) =>
    receive(backend, connection, onAuth, { backend, connection }, payload, acknowledge),
  );
  socket.on('message', (payload: unknown, acknowledge?: Acknowledge) => {
    const session = person && { backend, connection, person };
    receive(backend, connection, onMessage, session, payload, acknowledge);
  });
};

const receive = <Who>(
  backend: Backend,
  connection: Connection,
  table: Record<string, RequestType<Who>>,
  caller: Who | undefined,
  payload: unknown,
  acknowledge?: Acknowledge,
) => {
  const type = typeOf(payload);
  backend.noteRequest(connection, type, payload);
  const reply = replyTo(backend, connection, table, caller, type, payload);
  if (!acknowledge) return;
  backend.faults.deliverAnswer(type, () => connection.send(type, () => acknowledge(reply)));
};

const typeOf = (payload: unknown) => {
  const { type } = (payload ?? {}) as { type?: unknown };
  return typeof type === 'string' ? type.slice(0, 40) : '';
};

const replyTo = <Who>(
  { faults, complain }: Backend,
  { refusal: reason }: Connection,
  table: Record<string, RequestType<Who>>,
  caller: Who | undefined,
  type: string,
  payload: unknown,
) => {
  try {
    if (!Object.hasOwn(table, type)) throw new Malformed('type is not a known request');
    const carryOut = table[type](type, payload);
    if (!caller) return refusal(reason);
    return faults.takeReply(type) ?? carryOut(caller);
  } catch (error) {
    const isMalformed = error instanceof Malformed;
    complain(`${type}: ${isMalformed ? error.message : (error as Error).stack}`);
    return refusal(isMalformed ? 'MALFORMED' : 'INTERNAL');
  }
};
