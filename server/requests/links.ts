import { filledText, id, Malformed, oneOf } from '../check';
import { refusal, sessionRequest, type Session } from './request';
import { isInvitationKey, normalizedKey } from '../session/invitations';
import type { ShareKind, ShareTarget } from '../world/sharing';
import type { World } from '../world/world';

const found = ({ people, channels, messages }: World, { kind, id }: ShareTarget) => {
  if (kind === 'post') return messages.get(id)?.toChannel ? { handle: undefined } : undefined;
  return (kind === 'user' ? people : channels).get(id);
};

/** Where the page came from, which serves the links too. */
const originOf = ({ connection }: Session) => {
  const { origin, host } = connection.socket.handshake.headers;
  return origin ?? `http://${host}`;
};

export const linkRequests = {
  getShareLink: sessionRequest(
    { kind: oneOf<ShareKind>('user', 'channel', 'post'), id },
    (target, session) => {
      const { world } = session.backend;
      const known = found(world, target);
      if (!known) return refusal('NOT_FOUND');
      if (known.handle) return { status: true, handle: known.handle };
      return { status: true, url: `${originOf(session)}/s/${world.shareCodes.codeOf(target)}` };
    },
  ),

  resolveShareLink: sessionRequest({ code: filledText }, ({ code }, { backend: { world } }) => {
    // Clients recognise these by themselves.
    if (isInvitationKey(normalizedKey(code))) throw new Malformed('code is an invitation key');
    if (world.groupByInvitation(code)) return { status: true, kind: 'roomInvite' };
    const target = world.shareCodes.find(code);
    if (!target || !found(world, target)) return refusal('NOT_FOUND');
    const { kind, id: targetId } = target;
    if (kind === 'user') return { status: true, kind, userId: targetId };
    if (kind === 'channel') return { status: true, kind, channelId: targetId };
    const { toChannel: channelId = 0, from: authorId } = world.messages.get(targetId) ?? {};
    const isWall = !world.channels.has(channelId);
    return { status: true, kind, postId: targetId, channelId, isWall, authorId };
  }),
};
