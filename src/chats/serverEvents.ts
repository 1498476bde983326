/*
 * Turns server events about chats into store actions. Each payload goes through a reader or parser
 * first, and what it yields is dispatched as a timeline, new orders, pinned messages or a
 * deletion.
 */
import { asAnyRecord } from '@/lib/readers';
import { warnBg } from '@/lib/warnBg';
import { chatFields, chatKey } from '@/store/chatKey';
import { type EventHandlers, on, onBody } from '@/store/onEvent';

import { forgetDeletedChat } from './deletion/forgetDeletedChat';
import { parseChatWasDeleted } from './deletion/rules';
import { asItems, stickyIdsOf } from './readers';
import { loadChat } from './requests';
import { chatsActions } from './slice';
import { applyTimeline } from './timeline';

export const chatEvents: EventHandlers = {
  groupsAndContacts: onBody(asAnyRecord, (timeline, { dispatch }) =>
    dispatch(applyTimeline(timeline)),
  ),
  sorts: onBody(asItems, (items, { dispatch }) => dispatch(chatsActions.applySorts(items))),
  chatUpdated: on(
    { ...chatFields, data: asAnyRecord },
    ({ chatId, chatType, data }, { dispatch }) => {
      // A record that names null as its pinned message reads as an empty list, which then takes
      // away the pins held for the chat.
      const stickyMessageIds = stickyIdsOf(data);
      dispatch(chatsActions.setSticky({ chatKey: chatKey(chatId, chatType), stickyMessageIds }));
      // It may be older than what was pinned here, of which the server tells the others alone.
      void dispatch(loadChat(chatId, chatType));
    },
  ),
  chatWasDeleted({ data }, { dispatch }) {
    const deleted = parseChatWasDeleted(data);
    if (deleted) {
      dispatch(forgetDeletedChat(deleted.id, deleted.type, deleted.floor, 'elsewhere'));
    } else {
      // Without a readable chat nothing is dispatched, so the list stays as it was and only a
      // warning is left.
      warnBg('socketBridge:chatWasDeleted', new Error('malformed chatWasDeleted payload'));
    }
  },
};
