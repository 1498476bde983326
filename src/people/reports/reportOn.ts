/*
 * Makes a report out of the text parameters of a route. The ids, the chat key and the chat type
 * are parsed first, and `kind` then decides which of them must be there. Nothing is sent here: the
 * caller dispatches what it gets.
 */
import { asIdText, asOneOf } from '@/lib/readers';
import { asChatType, chatKey, parseChatKey, type ChatKey } from '@/store/chatKey';

import type { ReportReason } from './categories';
import { reportChat, reportMessage, reportUser } from './requests';

/**
 * A one-to-one chat can't be reported as a chat; the type 'user' gives null.
 */
const asReportedChat = asOneOf('group', 'channel');

/**
 * Takes the key apart and builds it again from checked parts, so 'cat:5', with its unknown type,
 * doesn't get through.
 */
const asChatKey = (text = '') => {
  const { chatId, chatType } = parseChatKey(text as ChatKey);
  const [id, type] = [asIdText(String(chatId)), asChatType(chatType)];
  return id && type && chatKey(id, type);
};

/** The report on what the route's parameters name; null when they name nothing. */
export const reportOn = (
  params: Record<string, string | undefined>,
  reason: ReportReason,
  comment?: string,
) => {
  const [messageId, userId, chatId] = [params.messageId, params.userId, params.chatId].map(
    asIdText,
  );
  const key = asChatKey(params.chatKey);
  const type = asReportedChat(params.chatType);
  // Parameters that belong to another kind are ignored, even when they are valid.
  switch (params.kind) {
    case 'message':
      return messageId && key ? reportMessage(key, messageId, reason, comment) : null;
    case 'user':
      return userId ? reportUser(userId, reason, comment) : null;
    case 'chat':
      return chatId && type ? reportChat(chatId, type, reason, comment) : null;
    default:
      return null;
  }
};
