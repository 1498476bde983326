/*
 * Makes bot records with their tokens and defaults, and finds the bots of one owner.
 */
import { randomBytes } from 'node:crypto';

import type { Bot } from './records';
import type { World } from './world';

export const MOST_BOTS = 20;

export const newToken = (botId: number) => `${botId}:${randomBytes(24).toString('base64url')}`;

/**
 * The facts are spread last and win over the defaults, so a bot may bring its own token or
 * commands.
 */
export const newBot = (
  facts: Pick<Bot, 'id' | 'name' | 'handle' | 'owner'> & Partial<Bot>,
): Bot => ({
  avatar: '',
  token: newToken(facts.id),
  privacy: true,
  groups: new Set(),
  channels: new Set(),
  about: '',
  description: '',
  commands: [
    { command: 'start', description: 'Начать сначала' },
    { command: 'help', description: 'Что я умею' },
  ],
  ...facts,
});

export const botsOf = ({ bots }: World, owner: number) =>
  [...bots.values()].filter((bot) => bot.owner === owner);
