import { asFlag, asListOf, asOpenRecord, asRecord, asText, type Reader } from '@/lib/readers';
import { chatFields, chatKey, type ChatKey } from '@/store/chatKey';

import type { ChatMemberStatus } from './slice';

export const asMemberStatus: Reader<ChatMemberStatus> = asOpenRecord({
  isMember: asFlag,
  canSendMessages: asFlag,
  canDeleteMessages: asFlag,
  canManageStickyMessages: asFlag,
  errors: asListOf(asText),
});

const asChats = asListOf(asRecord(chatFields));

/** The chats that a reply lists. A refusal isn't a list and says nothing about any chat. */
export const chatKeysFromList = (reply: unknown): ChatKey[] | undefined =>
  asChats(reply)?.map(({ chatId, chatType }) => chatKey(chatId, chatType));
