import type { Bot } from '@/chats/types';

/** Whether anything is known that tells this bot from others. */
export const hasIdentity = (bot: Bot | undefined) => {
  const { name, handle, avatar, about, description, commands } = bot ?? {};
  const texts = [name, handle, avatar, about, description];
  return texts.some((text) => text?.trim()) || !!commands?.length;
};
