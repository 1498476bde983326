/** The second line under a bot's name. */
export const botSubtitle = (about: string | null | undefined) => about?.trim() || 'бот';
