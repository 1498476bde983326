import type { Backend } from '../backend';
import { Malformed } from '../check';
import { onAuth, onMessage } from './index';
import { refusal, type RequestType } from './request';
import type { Connection } from '../live/connections';

type Acknowledge = (reply: unknown) => void;

interface Received<Who> {
  table: Record<string, RequestType<Who>>;
  /** Missing where nobody is signed in, though the table is for people who are. */
  caller?: Who;
  payload: unknown;
  acknowledge?: Acknowledge;
}

/** The client may have sent anything in its place. */
const asAcknowledge = (sent: unknown) =>
  typeof sent === 'function' ? (sent as Acknowledge) : undefined;

export const serveRequests = (backend: Backend, connection: Connection) => {
  const { socket, person } = connection;
  const caller = { backend, connection };
  socket.on('auth', (payload: unknown, last: unknown) =>
    receive(backend, connection, {
      table: onAuth,
      caller,
      payload,
      acknowledge: asAcknowledge(last),
    }),
  );
  const session = person && { ...caller, person };
  socket.on('message', (payload: unknown, last: unknown) =>
    receive(backend, connection, {
      table: onMessage,
      caller: session,
      payload,
      acknowledge: asAcknowledge(last),
    }),
  );
};

const receive = <Who>(backend: Backend, connection: Connection, received: Received<Who>) => {
  const { payload, acknowledge } = received;
  const type = typeOf(payload);

  // An answer leaves only after this turn, so that it may be lined up before the reply is known.
  let reply: unknown;
  const answer = () =>
    backend.faults.deliverAnswer(type, backend.habits.answerDelayMs(type), () =>
      connection.send(type, () => reply !== undefined && acknowledge?.(reply)),
    );
  // Every second new message is answered before its copy comes: clients have to live with both.
  const answersFirst = type === 'message' && backend.world.sent.size % 2 === 1;
  if (answersFirst) answer();
  reply = replyTo(backend, connection, type, received);
  if (!answersFirst) answer();
};

const typeOf = (payload: unknown) => {
  const { type } = (payload ?? {}) as { type?: unknown };
  return typeof type === 'string' ? type.slice(0, 40) : '';
};

const replyTo = <Who>(
  { faults, habits, complain, noteRequest }: Backend,
  connection: Connection,
  type: string,
  { table, caller, payload, acknowledge }: Received<Who>,
) => {
  try {
    if (!Object.hasOwn(table, type)) throw new Malformed('type is not a known request');
    const fields = table[type].read(type, payload);
    // Not before: it may be as large and odd as the line allows.
    noteRequest(connection, type, payload);
    if (!caller) return refusal(connection.refusal);
    const prepared = faults.takeReply(type) ?? habits.refusal(type);
    if (prepared) return prepared;
    const reply = table[type].carryOut(habits.question(fields), caller);
    if (reply === undefined && acknowledge) complain(`${type}: is never acknowledged`);
    if (reply !== undefined && !acknowledge) complain(`${type}: asks for no acknowledgement`);
    return habits.answer(type, reply);
  } catch (error) {
    const isMalformed = error instanceof Malformed;
    complain(`${type}: ${isMalformed ? error.message : (error as Error).stack}`);
    return refusal(isMalformed ? 'MALFORMED' : 'INTERNAL');
  }
};
