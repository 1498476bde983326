import type { Attachment, ForwardAttachment, PostAttachment } from '@/messages/types';

import type { StoredMessage } from './records';
import { mayRead } from './rights';
import { userRecord } from './views';
import type { World } from './world';

/** What was forwarded already keeps its first author. */
export const forwardsOf = (world: World, viewer: number, ids: number[]): ForwardAttachment[] =>
  ids.flatMap((id) => {
    const message = world.messages.get(id);
    if (!message || !mayRead(viewer, message)) return [];
    const earlier = message.attachments?.filter(isForward) ?? [];
    return earlier.length ? earlier : [forwardOf(world, message)];
  });

const isForward = (attachment: Attachment): attachment is ForwardAttachment =>
  attachment.type === 'forward';

const forwardOf = (world: World, { chat, from, text, date, attachments }: StoredMessage) => {
  const channel = chat.type === 'channel' && world.channels.get(chat.id);
  const bot = chat.type === 'bot' && from === chat.id && world.bots.get(chat.id);
  const message = { text, date, attachments };
  const forward: ForwardAttachment = { type: 'forward', message };
  if (channel) {
    const { id, title } = channel;
    return { ...forward, user: { name: title }, channel: { id, title } };
  }
  if (bot) {
    const { id, name } = bot;
    return { ...forward, user: { name }, bot: { id, name } };
  }
  const author = world.people.get(from);
  const user = { id: from, name: author && userRecord(author).name };
  return { ...forward, user, message: { ...message, from } };
};

export const postCard = (world: World, id: number): PostAttachment => {
  const post = world.messages.get(id);
  const channel = world.channels.get(post?.toChannel ?? 0);
  if (!post || !channel) return { type: 'post', post: { id, available: false } };
  const { text, attachments } = post;
  return {
    type: 'post',
    post: { id, available: true, isWall: false, text, attachments },
    user: { name: channel.title },
  };
};
