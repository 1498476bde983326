/*
 * Words the question before a deletion, the notice after it and its errors. The question tests the
 * special cases first, saved chat, then bot, then both sides, so an earlier one wins when several
 * apply.
 */
import type { ChatType } from '@/store/chatKey';

export const deleteChatConfirm = (
  chatType: ChatType,
  forBoth: boolean,
  name: string,
  isSaved = false,
) => {
  const title = 'Удалить чат?';
  if (isSaved) {
    const message = `Все сообщения в «${name}» будут удалены. Это действие нельзя отменить.`;
    return { title, message };
  }
  // forBoth makes no difference for a bot, in line with deleteChat, which sends it for users only.
  if (chatType === 'bot') {
    const message = `Переписка с ${name} будет удалена, и бот не сможет писать вам, пока вы сами ему не напишете.`;
    return { title, message };
  }
  if (forBoth) {
    return {
      title: 'Удалить чат у обоих?',
      message: `Переписка будет удалена у вас и у ${name}. Это действие нельзя отменить.`,
    };
  }
  const message = `Переписка с ${name} будет удалена только у вас. Это действие нельзя отменить.`;
  return { title, message };
};

/** `forBothApplied` is null when the server didn't say. */
export const deleteChatDone = (
  forBoth: boolean,
  forBothApplied: boolean | null,
  name: string,
): { title: string; message?: string } =>
  forBoth && forBothApplied === false
    ? {
        title: 'Чат удалён только у вас',
        message: `У ${name} переписка осталась: удалить её там не удалось.`,
      }
    : { title: 'Чат удалён' };

/**
 * Codes without an entry, such as UNKNOWN, get the general advice to try again from
 * deleteChatErrorText.
 */
const ERROR_TEXTS = new Map([
  ['NETWORK', 'Нет соединения с сервером. Попробуйте ещё раз.'],
  ['CHAT_NOT_FOUND', 'Сервер не нашёл этот диалог. Обновите список чатов и попробуйте ещё раз.'],
]);

export const deleteChatErrorText = (code: string) => ERROR_TEXTS.get(code) ?? 'Попробуйте ещё раз.';
