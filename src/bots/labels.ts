/** Names a bot's chat wherever it appears. */
export const botDialogTitle = (
  handle: string | null | undefined,
  name: string | null | undefined,
) => name?.trim() || (handle ? `@${handle}` : 'Бот');

/** The second line of a bot among search results. */
export const botSearchSubtitle = (handle: string | null | undefined) =>
  handle ? `@${handle} · бот` : 'бот';

/** The second line under a bot's name. */
export const botSubtitle = (about: string | null | undefined) => about?.trim() || 'бот';
