import { isEqual } from '@/lib/isEqual';
import { withFields } from '@/messages/chatMessages';
import { orderOf, ownReactions } from '@/messages/reactions/given';
import type { Attachment, Message } from '@/messages/types';

const contentOf = ({ text, attachments, deletedAt }: Message) => ({
  text: text ?? null,
  attachments: attachments ?? null,
  deletedAt: deletedAt ?? null,
});

/** In one form: a message that came as an event has fewer fields. */
const reactionsOf = (message: Message) => ({
  reactions: message.reactions ?? {},
  userReaction: message.userReaction ?? null,
  userReactions: ownReactions(message),
  reactionsOrder: orderOf(message.reactionsOrder) ?? Object.keys(message.reactions ?? {}),
});

const editTime = ({ updatedAt }: Message) => Number(updatedAt) || 0;

const hasUrl = (attachment?: Attachment) =>
  !!attachment && 'url' in attachment && attachment.url != null;

/** Its media became ready after the server had made this copy. */
const losesResolvedUrl = (held: Message, fetched: Message) =>
  !!fetched.attachments?.some(
    (attachment, i) => !hasUrl(attachment) && hasUrl(held.attachments?.[i]),
  );

const isEdited = (held: Message, fetched: Message) =>
  editTime(held) <= editTime(fetched) &&
  !losesResolvedUrl(held, fetched) &&
  !isEqual(contentOf(held), contentOf(fetched));

/** A held message with what the server's copy knows better; the same object when that is nothing. */
export const refreshed = (held: Message, fetched: Message): Message => {
  const reactions = reactionsOf(fetched);
  return withFields(held, {
    ...(isEdited(held, fetched) && fetched),
    ...(fetched.reactions && !isEqual(reactionsOf(held), reactions) && reactions),
    ...(held.unread && !fetched.unread && { unread: 0 }),
  });
};
