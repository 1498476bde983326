import { BOT_ABOUT_MAX, BOT_DESCRIPTION_MAX, BOT_NAME_MAX } from '@/lib/fieldLimits';

import type { BotEditorSeed } from '../botEditorRoute';

const TEXTS = ['name', 'about', 'description'] as const;

type BotTexts = Pick<BotEditorSeed, (typeof TEXTS)[number]>;

export interface BotForm {
  /** As the server last confirmed it. */
  saved: BotEditorSeed;
  entered: BotTexts;
}

export const newForm = (saved: BotEditorSeed): BotForm => ({ saved, entered: saved });

const isSame = (one: string, other: string) => one.trim() === other.trim();

/** Takes over what the server says; a text that the user has changed stays as it was entered. */
export const withConfirmed = (
  { saved, entered }: BotForm,
  facts: Partial<BotEditorSeed>,
): BotForm => {
  const texts = { ...entered };
  for (const name of TEXTS) {
    const fact = facts[name];
    if (fact === undefined || isSame(fact, saved[name])) continue;
    if (isSame(entered[name], saved[name])) texts[name] = fact;
  }
  return { saved: { ...saved, ...facts }, entered: texts };
};

export const botTitle = ({ saved }: BotForm) => saved.name || 'Бот';

const isValidBotName = (name: string) => {
  const { length } = name.trim();
  return length > 0 && length <= BOT_NAME_MAX;
};

export const canSaveName = (form: BotForm) => {
  const { name } = form.entered;
  return isValidBotName(name) && !isSame(name, botTitle(form));
};

/** What is to be sent of "О боте" and "Описание"; null when there is nothing to save. */
export const changedTexts = ({ saved, entered }: BotForm) => {
  const { about, description } = entered;
  if (about.length > BOT_ABOUT_MAX || description.length > BOT_DESCRIPTION_MAX) return null;
  const changed = {
    ...(!isSame(about, saved.about) && { about: about.trim() }),
    ...(!isSame(description, saved.description) && { description: description.trim() }),
  };
  return Object.keys(changed).length ? changed : null;
};
