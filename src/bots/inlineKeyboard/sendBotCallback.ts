import { asFilledText } from '@/lib/readers';
import { request } from '@/lib/request';
import type { AppThunk } from '@/store/types';

export interface CallbackAnswer {
  ok: boolean;
  /** Why it failed. */
  error?: string;
  /** What the bot has to say to it. */
  toast?: string;
}

/** Tells the bot which button was pressed. Never rejects. */
export const sendBotCallback =
  (messageId: number, callbackData: string): AppThunk<Promise<CallbackAnswer>> =>
  async () => {
    const fields = { messageId, callbackData };
    const { ok, code, fields: reply } = await request('botCallback', fields, { needsStatus: true });
    const toast = asFilledText(reply.toast);
    return ok ? { ok, toast } : { ok, error: code, toast };
  };

const FAILURES: Record<string, string | null> = {
  RATE_LIMITED: 'Слишком часто, попробуйте позже',
  FORBIDDEN: 'Недостаточно прав',
  // The bot has forgotten the button: nothing that the user could do.
  CALLBACK_NOT_FOUND: null,
};

export const failureNotice = (code: string) =>
  Object.hasOwn(FAILURES, code) ? FAILURES[code] : 'Не удалось выполнить действие';
