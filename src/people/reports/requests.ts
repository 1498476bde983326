/*
 * Sends the reports on messages, people, chats and stories, all with the same reason and optional
 * comment. Reports on people and chats need a confirmed answer, while those on messages and
 * stories are taken once the answer is ok and its body is a record. A report on a message may also
 * remove it from the store.
 */
import { isRecord } from '@/lib/readers';
import { request, type Outcome } from '@/lib/request';
import { messageDeleted } from '@/messages/messageDeleted';
import { confirmedChange, type Change } from '@/store/change';
import { parseChatKey, type ChatKey } from '@/store/chatKey';

import { normalizeReportComment, type ReportReason } from './categories';

/**
 * A blank comment leaves the key out altogether: 'spam' with ' ' gives only `{ reason: 'spam' }`.
 */
const grounds = (reason: ReportReason, text?: string) => {
  const comment = normalizeReportComment(text);
  return { reason, ...(comment && { comment }) };
};

/** An answer without a body takes no report. */
const taken = ({ ok, raw, ...outcome }: Outcome): Outcome => ({
  ...outcome,
  raw,
  ok: ok && isRecord(raw),
});

/** The server may hide the message from then on. */
export const reportMessage =
  (key: ChatKey, messageId: number, reason: ReportReason, comment?: string): Change =>
  async (dispatch) => {
    const outcome = taken(
      await request('messageReport', { messageId, ...grounds(reason, comment) }),
    );
    // Only a literal true removes the message; a missing or different `hidden` leaves it. The chat
    // key isn't sent to the server, it serves to find the message here.
    if (outcome.ok && outcome.fields.hidden === true) {
      dispatch(messageDeleted({ ...parseChatKey(key), messageId }));
    }
    return outcome;
  };

export const reportUser = (userId: number, reason: ReportReason, comment?: string) =>
  confirmedChange('reportUser', { userId, ...grounds(reason, comment) });

export const reportChat = (
  chatId: number,
  chatType: 'group' | 'channel',
  reason: ReportReason,
  comment?: string,
) => confirmedChange('reportChat', { chatId, chatType, ...grounds(reason, comment) });

/** A story. */
export const reportPost =
  (postId: number, reason: ReportReason, comment?: string): Change =>
  async () =>
    taken(await request('reportPost', { postId, ...grounds(reason, comment) }));
