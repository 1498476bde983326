import type { BotCommand } from '@/chats/types';
import type { ChatType } from '@/store/chatKey';

interface BotCommandMenuItem extends BotCommand {
  /** What is shown, and sent when it is chosen. */
  text: string;
}

/** The first of equal commands wins. */
export const buildBotCommandMenu = (
  commands: readonly BotCommand[] | undefined,
): BotCommandMenuItem[] => {
  const menu = new Map<string, BotCommandMenuItem>();
  for (const { command: name, description } of commands ?? []) {
    const command = name.trim();
    if (!command || menu.has(command)) continue;
    menu.set(command, { text: `/${command}`, command, description });
  }
  return [...menu.values()];
};

/** Every conversation with a bot begins with it; the payload comes from the link that led there. */
export const botStartCommand = (payload: string | undefined) =>
  `/start ${payload?.trim() ?? ''}`.trim();

export const shouldShowBotStart = (chatType: ChatType, messageCount: number) =>
  chatType === 'bot' && messageCount === 0;
