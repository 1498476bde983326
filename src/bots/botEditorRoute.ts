/** A bot in a list of bots. */
export interface BotSummary {
  id: number;
  name: string;
  handle?: string | null;
  avatar?: string | null;
  /** In groups the bot gets only what is addressed to it. Missing means on. */
  privacy?: boolean;
  description?: string | null;
  about?: string | null;
}

/** What the editor's fields start with. */
export interface BotEditorSeed {
  name: string;
  handle: string;
  avatar: string;
  privacy: boolean;
  description: string;
  about: string;
}

const TEXTS = ['name', 'handle', 'avatar', 'description', 'about'] as const;

const textsOf = (source: Partial<Record<(typeof TEXTS)[number], string | null>>) =>
  Object.fromEntries(TEXTS.map((name) => [name, source[name] || ''])) as Omit<
    BotEditorSeed,
    'privacy'
  >;

export const botEditorSeed = (bot: BotSummary): BotEditorSeed => ({
  ...textsOf(bot),
  privacy: bot.privacy !== false,
});

export const botEditorRoute = (bot: BotSummary) => ({
  pathname: '/(app)/bot/[id]',
  params: { ...textsOf(bot), id: String(bot.id), privacy: bot.privacy === false ? '0' : '1' },
});

export const botEditorSeedFromParams = (params: Record<string, string>): BotEditorSeed => ({
  ...textsOf(params),
  privacy: params.privacy !== '0',
});
