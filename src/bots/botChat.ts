/** Names a bot's chat wherever it appears. */
export const botDialogTitle = (
  handle: string | null | undefined,
  name: string | null | undefined,
) => name?.trim() || (handle ? `@${handle}` : 'Бот');
