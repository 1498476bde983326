/** The second line of a bot in search results. */
export const botSubtitle = ({ handle }: { handle?: string | null }) =>
  handle ? `@${handle} · бот` : 'бот';
