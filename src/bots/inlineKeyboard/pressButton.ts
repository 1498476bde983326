import { createListeners } from '@/lib/listeners';
import { asFilledText } from '@/lib/readers';
import { confirmed, request } from '@/lib/request';
import type { AppThunk } from '@/store/types';

/** Counted in the keyboard as it is drawn. */
export interface ButtonPosition {
  row: number;
  col: number;
}

/** The buttons that wait for their bot. Keyboards come and go with the list while they do. */
const inFlight = new Map<number, ButtonPosition>();
const { subscribe, tell } = createListeners();

export const subscribeFlight = subscribe;

export const inFlightButton = (messageId: number) => inFlight.get(messageId);

const FAILURES: Record<string, string | null> = {
  RATE_LIMITED: 'Слишком часто, попробуйте позже',
  FORBIDDEN: 'Недостаточно прав',
  // The bot has forgotten the button: nothing that the user could do.
  CALLBACK_NOT_FOUND: null,
};

const failureNotice = (code: string) =>
  Object.hasOwn(FAILURES, code) ? FAILURES[code] : 'Не удалось выполнить действие';

/**
 * Tells the bot, and gives what the user is to be told. Does nothing while a button of the message waits
 * for its bot.
 */
export const pressButton =
  (
    messageId: number,
    callbackData: string,
    position: ButtonPosition,
  ): AppThunk<Promise<string | null>> =>
  async () => {
    if (inFlight.has(messageId)) return null;
    inFlight.set(messageId, position);
    tell();
    const fields = { messageId, callbackData };
    const answer = await request('botCallback', fields, confirmed);
    inFlight.delete(messageId);
    tell();
    const toast = asFilledText(answer.fields.toast);
    return toast ?? (answer.ok ? null : failureNotice(answer.code));
  };
