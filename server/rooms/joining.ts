/** Loaded with the first client that joins a room: the packages under it take their time. */
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { gunzipSync } from 'node:zlib';

import {
  ConnectionQuality,
  DisconnectReason,
  JoinRequest,
  WrappedJoinRequest,
  WrappedJoinRequest_Compression,
} from '@livekit/protocol';
import { cleanup } from 'node-datachannel';
import { WebSocketServer } from 'ws';

import type { Grant } from './grants';
import { Room } from './room';
import type { Rooms } from './rooms';

export const QUALITIES = {
  excellent: ConnectionQuality.EXCELLENT,
  good: ConnectionQuality.GOOD,
  poor: ConnectionQuality.POOR,
  lost: ConnectionQuality.LOST,
};

/** Media servers in this process. */
let servers = 0;
export const begin = () => void (servers += 1);

/** The package under the rooms keeps Node alive for some seconds, and can only be ended for all of them. */
export const end = () => {
  servers -= 1;
  if (!servers) cleanup();
};

const sockets = new WebSocketServer({ noServer: true, perMessageDeflate: false });

const readJoinRequest = (text: string) => {
  const { compression, joinRequest } = WrappedJoinRequest.fromBinary(
    Buffer.from(text, 'base64url'),
  );
  const isZipped = compression === WrappedJoinRequest_Compression.GZIP;
  return JoinRequest.fromBinary(isZipped ? gunzipSync(joinRequest) : joinRequest);
};

export const letIn = (
  { open, qualities }: Pick<Rooms, 'open' | 'qualities'>,
  grant: Grant,
  [request, socket, head]: [IncomingMessage, Duplex, Buffer],
  complain: (error: Error) => void,
) => {
  const { searchParams } = new URL(request.url ?? '', 'http://here');
  const wanted = readJoinRequest(searchParams.get('join_request') ?? '');
  sockets.handleUpgrade(request, socket, head, (opened) => {
    const name = grant.room;
    // First: the room ends with the last one in it, and then this is a new one.
    open.get(name)?.peers.get(grant.identity)?.close(DisconnectReason.DUPLICATE_IDENTITY);
    const room =
      open.get(name) ??
      new Room(name, {
        onEmpty: () => open.delete(name),
        qualityOf: (userId) => QUALITIES[qualities.get(userId) ?? 'excellent'],
        complain,
      });
    open.set(name, room);
    room.join(opened, grant, wanted).catch((error: Error) => {
      complain(error);
      opened.close();
    });
  });
};

export const remove = (room: Room, identity: string) =>
  room.peers.get(identity)?.close(DisconnectReason.PARTICIPANT_REMOVED);

const REASONS = {
  ended: DisconnectReason.ROOM_DELETED,
  shutdown: DisconnectReason.SERVER_SHUTDOWN,
};

export const closeAll = (rooms: Iterable<Room>, reason: keyof typeof REASONS) => {
  for (const { peers } of [...rooms]) {
    for (const peer of [...peers.values()]) peer.close(REASONS[reason]);
  }
};
