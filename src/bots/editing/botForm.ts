import { BOT_ABOUT_MAX, BOT_DESCRIPTION_MAX, BOT_NAME_MAX } from '@/lib/fieldLimits';

import type { BotEditorSeed } from '../botEditorRoute';

export type BotTexts = Pick<BotEditorSeed, 'name' | 'about' | 'description'>;

export const botTitle = ({ name }: Pick<BotTexts, 'name'>) => name || 'Бот';

export const canSaveName = (entered: string, saved: Pick<BotTexts, 'name'>) => {
  const name = entered.trim();
  return name.length > 0 && name.length <= BOT_NAME_MAX && name !== botTitle(saved).trim();
};

/** What is to be sent of "О боте" and "Описание"; null when there is nothing to save. */
export const changedTexts = (
  { about, description }: Partial<BotTexts>,
  entered: Pick<BotTexts, 'about' | 'description'>,
) => {
  const { about: line, description: text } = entered;
  if (line.length > BOT_ABOUT_MAX || text.length > BOT_DESCRIPTION_MAX) return null;
  if (about === undefined && description === undefined) return null;
  return {
    ...(about !== undefined && { about }),
    ...(description !== undefined && { description }),
  };
};
