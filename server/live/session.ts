/** How a connection begins, and how its token is kept alive. */
import type { Socket } from 'socket.io';

import type { Backend } from '../backend';
import { exactly, filledText, Malformed, optional, record, where } from '../check';
import { clock } from '../clock';
import { noteLostLine, tellReplaced } from './calls/calls';
import { ringAgain } from './calls/rings';
import { Connection } from './connections';
import { settlePresence } from './presence';
import { needsInvitation } from '../session/invitations';
import type { Claims } from '../session/tokens';
import type { Person } from '../world/records';
import { unreadSnapshot } from '../world/unread';
import type { World } from '../world/world';

const handshakeFields = where(
  record({
    uuid: filledText,
    platform: exactly('android'),
    version: filledText,
    token: optional(filledText),
    proto: optional(exactly(2)),
  }),
  ({ token, proto }) => (token ? !proto : proto) && 'proto must come with a token, and only then',
);

/** The client sends the same record twice: for the socket, and as the address's query. */
export const checkHandshake = ({ handshake }: Socket) => {
  const { auth, query } = handshake;
  const fields = handshakeFields(auth, 'auth');
  for (const name of ['uuid', 'platform', 'version', 'token', 'proto']) {
    if (String(auth[name] ?? '') !== (query[name] ?? '')) {
      throw new Malformed(`query.${name} differs from auth.${name}`);
    }
  }
  return fields;
};

/** Lets the device in and tells it at once where it stands. */
export const openConnection = (backend: Backend, socket: Socket): Connection => {
  const { world, connections, tokens } = backend;
  const { uuid, token, platform, version } = checkHandshake(socket);
  const enter = (person?: Person, refusal?: string) => {
    const connection = new Connection(socket, uuid, backend, person, refusal);
    connections.all.add(connection);
    return connection;
  };
  if (!token) {
    world.devices.forget(uuid);
    return enter();
  }

  const claims = tokens.read(token);
  const person = claims && world.people.get(claims.user);
  if (!person || person.deleted || world.devices.ended.has(claims.session)) {
    // Ended, forged, too old or from another server: the device signs out as if told from elsewhere.
    const connection = enter();
    connection.push({ type: 'sessionRevoked', data: { uuid } });
    return connection;
  }
  const ip = socket.handshake.address.replace('::ffff:', '');
  const { session } = claims;
  world.devices.enter({ uuid, userId: person.id, session, platform, version, ip });
  const gate = closedGate(world, person);
  if (gate) {
    const connection = enter(undefined, gate.refusal);
    connection.push({ type: gate.event });
    return connection;
  }

  const connection = enter(person);
  connection.push({ type: 'start', data: { userId: person.id, role: claims.role } });
  connection.push({ type: 'unread', data: unreadSnapshot(world, person) });
  ringAgain(backend, person.id, connection);
  tellReplaced(backend, person.id, connection);
  settlePresence(backend, person);
  extendInTime(backend, connection, claims);
  return connection;
};

const closedGate = (world: World, person: Person) => {
  if (needsInvitation(world, person)) return { event: 'entryDenied', refusal: 'INVITE_REQUIRED' };
  if (person.phoneConfirmed) return undefined;
  return { event: 'phoneRequired', refusal: 'PHONE_NUMBER_NOT_VERIFIED' };
};

export const closeConnection = (backend: Backend, connection: Connection) => {
  clearTimeout(connection.tokenTimer);
  const { connections, world } = backend;
  connections.all.delete(connection);
  const { person, uuid } = connection;
  if (!person) return;
  const device = world.devices.find(person.id, uuid);
  if (device) device.leftAt = clock.now();
  noteLostLine(backend, person.id, uuid);
  settlePresence(backend, person);
};

/** The client announces the new token here; from then on it is the one to be extended. */
export const acceptToken = (backend: Backend, connection: Connection, token: string) => {
  const claims = backend.tokens.read(token);
  if (!claims || claims.user !== connection.person?.id) {
    throw new Malformed('data.token belongs to another session');
  }
  extendInTime(backend, connection, claims);
};

const extendInTime = (
  { tokens }: Backend,
  connection: Connection,
  { user, role, session, exp }: Claims,
) => {
  clearTimeout(connection.tokenTimer);
  const halfOfLife = exp * 1000 - clock.now() - (tokens.lifeSeconds * 1000) / 2;
  connection.tokenTimer = setTimeout(
    () => connection.push({ type: 'extendToken', token: tokens.issue(user, role, session) }),
    Math.max(0, halfOfLife),
  );
};
