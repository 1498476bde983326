import type { Attachment, ForwardAttachment, PostAttachment } from '@/messages/types';

import type { StoredMessage } from './records';
import { mayRead } from './rights';
import { isStory } from './stories';
import { userRecord } from './views';
import type { World } from './world';

/** What was forwarded already keeps its first author. */
export const forwardsOf = (world: World, viewer: number, ids: number[]): ForwardAttachment[] =>
  ids.flatMap((id) => {
    const message = world.messages.get(id);
    if (!message || !mayRead(world, viewer, message)) return [];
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

export const goneCard = (id: number): PostAttachment => ({
  type: 'post',
  post: { id, available: false },
});

/** A channel's post or a story. */
export const postCard = (world: World, viewer: number, id: number): PostAttachment => {
  const post = world.messages.get(id);
  if (!post?.toChannel || !mayRead(world, viewer, post)) return goneCard(id);
  const { from, text, attachments } = post;
  const shown = { id, available: true, text, attachments };
  const author = world.people.get(from);
  if (isStory(world, post) && author) {
    const { name } = userRecord(author);
    return { type: 'post', post: { ...shown, isWall: true, authorId: from }, user: { name } };
  }
  const name = world.channels.get(post.toChannel)?.title;
  return { type: 'post', post: { ...shown, isWall: false }, user: { name } };
};
