/*
 * Turns what the server pushes into changes of the store. A handler's readers first check the raw
 * body, and the handler then gets typed fields to dispatch. Deletions have one path,
 * `messageDeleted`, whether they come as such, as an edit with `deletedAt` or as a message that is
 * no longer there.
 */
import { unreadActions } from '@/chats/unread/slice';
import { asCount, asId, asListOf, asMapOf, asRecord, asText, orNull } from '@/lib/readers';
import { chatFields, chatKey } from '@/store/chatKey';
import { type EventHandlers, on, onBody, onlyWith } from '@/store/onEvent';

import { messageArrived } from './messageArrived';
import { messageDeleted } from './messageDeleted';
import { withOwnReaction } from './reactions/requests';
import { asAttachments, asMessage, asMessageFields, isThere } from './readers';
import { messagesActions } from './slice';

const messageRef = { ...chatFields, messageId: asId };
const asEditRef = asRecord({ ...messageRef, text: asText });

/** An edit names what it changes like a message does. */
const asEdit = (body: unknown) => {
  // Spread last, the checked ids and text win over message fields of the same name. Without a
  // readable reference there is no edit.
  const ref = asEditRef(body);
  return ref && { ...asMessageFields(body), ...ref };
};

export const messageEvents: EventHandlers = {
  message: on(
    { ...chatFields, message: asMessage, users: (users: unknown) => users ?? null },
    (arrival, store) => {
      const { chatId, chatType, message } = arrival;
      if (isThere(message)) messageArrived(arrival, store);
      else store.dispatch(messageDeleted({ chatId, chatType, messageId: message.id }));
    },
  ),
  messageWasEdited: onBody(asEdit, (body, { dispatch }) => {
    // Renamed for the reducer, to which a missing list means untouched media and an empty one
    // removed media.
    const { chatId, chatType, attachments: mediaAttachments, ...edit } = body;
    const { messageId } = edit;
    if (edit.deletedAt) return void dispatch(messageDeleted({ chatId, chatType, messageId }));
    dispatch(
      messagesActions.edited({ ...edit, chatKey: chatKey(chatId, chatType), mediaAttachments }),
    );
  }),
  messageWasDeleted: on(messageRef, (deleted, { dispatch }) => dispatch(messageDeleted(deleted))),
  messageWasReacted: onlyWith(
    { messageId: asId, reactions: asMapOf(asCount), reactionsOrder: orNull(asListOf(asText)) },
    ({ reactionsOrder, ...reacted }, { dispatch }) =>
      withOwnReaction(reacted.messageId, () =>
        dispatch(
          messagesActions.reacted({ ...reacted, reactionsOrder: reactionsOrder ?? undefined }),
        ),
      ),
  ),
  messageAttachmentHappened: onlyWith(
    { messageId: asId, attachments: asAttachments },
    (resolved, { dispatch }) => dispatch(messagesActions.attachmentsResolved(resolved)),
  ),
  readmark: onBody(asListOf(asId), (messageIds, { dispatch }) => {
    // The unread slice keeps its own record of these ids, so both have to hear of it.
    dispatch(messagesActions.markRead(messageIds));
    dispatch(unreadActions.removeMessages(messageIds));
  }),
};
