import { isRecord } from '@/lib/readers';
import { request } from '@/lib/request';
import { messageDeleted } from '@/messages/messageDeleted';
import { parseChatKey, type ChatKey } from '@/store/chatKey';
import type { AppThunk } from '@/store/types';

import { normalizeReportComment, type ReportReason } from './categories';

// All tell whether the report was taken.
type Report = AppThunk<Promise<boolean>>;

const grounds = (reason: ReportReason, text?: string) => {
  const comment = normalizeReportComment(text);
  return { reason, ...(comment && { comment }) };
};

/** The server may hide the message from then on. */
export const reportMessage =
  (key: ChatKey, messageId: number, reason: ReportReason, comment?: string): Report =>
  async (dispatch) => {
    const fields = { messageId, ...grounds(reason, comment) };
    const reply = await request('messageReport', fields);
    if (!reply.ok || !isRecord(reply.raw)) return false;
    if (reply.fields.hidden === true) {
      dispatch(messageDeleted({ ...parseChatKey(key), messageId }));
    }
    return true;
  };

export const reportUser =
  (userId: number, reason: ReportReason, comment?: string): Report =>
  async () => {
    const { fields } = await request('reportUser', { userId, ...grounds(reason, comment) });
    return fields.status === true;
  };

export const reportChat =
  (chatId: number, chatType: 'group' | 'channel', reason: ReportReason, comment?: string): Report =>
  async () => {
    const fields = { chatId, chatType, ...grounds(reason, comment) };
    const reply = await request('reportChat', fields);
    return reply.fields.status === true;
  };

/** A story. */
export const reportPost =
  (postId: number, reason: ReportReason, comment?: string): Report =>
  async () => {
    const { ok, raw } = await request('reportPost', { postId, ...grounds(reason, comment) });
    return ok && isRecord(raw);
  };
