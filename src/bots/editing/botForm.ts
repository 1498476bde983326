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
  { name: _, ...texts }: Partial<BotTexts>,
  { about, description }: Pick<BotTexts, 'about' | 'description'>,
) => {
  const isTooLong = about.length > BOT_ABOUT_MAX || description.length > BOT_DESCRIPTION_MAX;
  return isTooLong || !Object.keys(texts).length ? null : texts;
};
