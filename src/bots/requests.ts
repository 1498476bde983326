/*
 * Asks the server about bots and changes them, on behalf of the screens and the store. Answers
 * pass through readers first, and what they can't read never reaches the store. Lookups and
 * changes of the name, texts or picture update the store's bots, while lists and tokens go only to
 * the caller. Creating a bot combines several of these requests, because a lost answer may hide a
 * bot that was made.
 */
import { chatsActions } from '@/chats/slice';
import type { BotCommand } from '@/chats/types';
import {
  asFilledText,
  asFlag,
  asId,
  asListOf,
  asOpenRecord,
  asRecord,
  asText,
  orNull,
  type Reader,
} from '@/lib/readers';
import { confirmed, request, type SessionRequests } from '@/lib/request';
import { searchHandles } from '@/people/handles/requests';
import type { UserSearchHit } from '@/people/types';
import { changeFor, confirmedChange } from '@/store/change';
import { load } from '@/store/load';
import { askBefore, make } from '@/store/making';
import { needed } from '@/store/needed';
import type { AppThunk } from '@/store/types';

import type { BotSummary } from './botEditorRoute';

const { botInfoLoaded, botProfileUpdated } = chatsActions;

/**
 * 'notFound' is a definite answer and 'failed' is none: loadBotInfo counts only 'failed' as not
 * loaded.
 */
type BotLookup = 'found' | 'notFound' | 'failed';

const asCommandFields = asOpenRecord({ command: asFilledText, description: asText }, 'command');

/**
 * An unreadable command passes on as nothing, and the list leaves it out. A missing description
 * becomes an empty text, so the store's commands have both fields.
 */
const asCommand: Reader<BotCommand> = (value) => {
  const fields = asCommandFields(value);
  return fields && { command: fields.command, description: fields.description ?? '' };
};

/**
 * Only the id is required. The others may be missing, which is not the same as null: a null about
 * clears the stored text, a missing one leaves it.
 */
const asBotInfo = asOpenRecord(
  {
    id: asId,
    name: asText,
    handle: orNull(asText),
    avatar: orNull(asText),
    description: asText,
    about: orNull(asText),
    verified: asFlag,
    commands: asListOf(asCommand),
  },
  'id',
);

/** `opening` tells the server that the user is opening the bot's chat. */
export const fetchBotInfo =
  (botId: number, { opening = false } = {}): AppThunk<Promise<BotLookup>> =>
  async (dispatch) => {
    const fields = opening ? { botId, opening } : { botId };
    const reply = await dispatch(
      load(request('getBotInfo', fields, confirmed), ({ ok, fields: { bot } }) => {
        const known = ok && asBotInfo(bot);
        // No actions means that the store keeps what it knew about the bot.
        if (!known) return [];
        // Commands alone have a default: when the server leaves them out, the stored ones are
        // replaced by an empty list.
        const { id, name, handle, avatar, description, about, verified, commands = [] } = known;
        const info = { name, handle, avatar, description, about, verified, commands };
        return [botInfoLoaded({ botId: id, ...info })];
      }),
    );
    if (reply?.ok && asBotInfo(reply.fields.bot)) return 'found';
    // A bot that came but couldn't be read is a failure, not an absence, hence the look at the raw
    // field.
    return reply?.fields.status === true && !reply.fields.bot ? 'notFound' : 'failed';
  };

/** The same for a chat that can't do without. */
export const loadBotInfo = needed(
  (...question: Parameters<typeof fetchBotInfo>) =>
    async (dispatch) =>
      (await dispatch(fetchBotInfo(...question))) !== 'failed',
);

export const searchBotsByHandle =
  (prefix: string): AppThunk<Promise<UserSearchHit[]>> =>
  async (dispatch, getState) => {
    if (!prefix.trim()) return [];
    const found = (await dispatch(searchHandles(prefix))) ?? [];
    const hits = found.filter(({ kind }) => kind === 'bot');
    // A function, because the store is read twice: once to find the hits without a name, and again
    // after the lookups have filled it in.
    const known = (id: number) => getState().chats.bots[id];
    const nameless = hits.filter(({ id }) => !known(id)?.name);
    await Promise.all(nameless.map(({ id }) => dispatch(fetchBotInfo(id))));
    return hits.map(({ id, handle }) => ({
      id,
      display_name: known(id)?.name || `@${handle}`,
      first_name: '',
      last_name: '',
      photo_small: known(id)?.avatar ?? '',
      handle,
      kind: 'bot',
    }));
  };

/**
 * A bot without a readable id or name is no summary; the other fields may be missing.
 */
const asBotSummary: Reader<BotSummary> = asOpenRecord(
  {
    id: asId,
    name: asText,
    handle: asText,
    avatar: asText,
    privacy: asFlag,
    description: asText,
    about: asText,
  },
  'id',
  'name',
);

const asBots = asListOf(asBotSummary);

interface BotList {
  /** Null when nobody answered or the server refused. */
  bots: BotSummary[] | null;
  /** As an `Outcome` has it. */
  decided: boolean;
}

const botList =
  <T extends keyof SessionRequests>(
    type: T,
    fields: SessionRequests[T],
  ): AppThunk<Promise<BotList>> =>
  async () => {
    const { ok, decided, ...reply } = await request(type, fields, confirmed);
    // Null and an empty list must stay apart. useChatBots keeps its old list on null, and
    // watchForBot takes null as not knowing.
    return { bots: ok ? (asBots(reply.fields.bots) ?? []) : null, decided };
  };

export const loadMyBots = () => botList('getMyBots', {});
export const loadGroupBots = (roomId: number) => botList('getGroupBots', { roomId });
export const loadChannelBots = (channelId: number) => botList('getChannelBots', { channelId });

/**
 * These four take the bot first and the chat second, so useChatBots can call them alike for both
 * kinds. Only the field for the chat differs: roomId for a group, channelId for a channel.
 */
export const addBotToGroup = (botId: number, roomId: number) =>
  confirmedChange('addBotToGroup', { botId, roomId });
export const removeBotFromGroup = (botId: number, roomId: number) =>
  confirmedChange('removeBotFromGroup', { botId, roomId });
export const addBotToChannel = (botId: number, channelId: number) =>
  confirmedChange('addBotToChannel', { botId, channelId });
export const removeBotFromChannel = (botId: number, channelId: number) =>
  confirmedChange('removeBotFromChannel', { botId, channelId });

export const setBotPrivacy = (botId: number, privacy: boolean) =>
  confirmedChange('setBotPrivacy', { botId, privacy });
export const deleteBot = (botId: number) => confirmedChange('deleteBot', { botId });

/**
 * Both parts are needed: a bot without its token would be of no use to the caller, who can't read
 * it anywhere else.
 */
const asCreated = asRecord({ bot: asBotSummary, token: asFilledText });
const asToken = asRecord({ token: asFilledText });
const asHandle = asRecord({ handle: asFilledText });
const asName = asRecord({ name: asFilledText });
/**
 * No field is required here, so an answer may confirm a change without repeating the text.
 */
const asTexts = asOpenRecord({ description: asText, about: asText, avatar: asText });

/** The token is in this answer and nowhere else: it must never be stored. The one so far stops working. */
export const rotateBotToken = (botId: number) => changeFor('rotateBotToken', { botId }, asToken);

/** For the token the same holds. */
export const createBot = (name: string, handle: string) =>
  make(
    ['createBot', name, handle],
    changeFor('createBot', { name, handle }, asCreated),
    watchForBot(name, handle),
  );

/** When the bot is there already, nobody has seen its token. */
const watchForBot =
  (
    name: string,
    handle: string,
  ): AppThunk<Promise<() => Promise<{ bot: BotSummary; token: string } | null | undefined>>> =>
  async (dispatch) => {
    // Without this list, no bot can be told to be new.
    const old = asBots((await askBefore('getMyBots', {})).fields.bots);
    // Runs after the list above was taken, so a bot that is in the new list but not in the old one
    // was made in between.
    return async () => {
      const bots = (await dispatch(loadMyBots()))?.bots;
      // Undefined says that it couldn't be found out, null that there is no new bot to claim.
      if (!bots) return undefined;
      const bot = bots.find((own) => own.name === name && own.handle === handle);
      // This has to come before the renewal, which stops the token in use. Without the old list a
      // bot can't be shown to be new, so it is left alone as well.
      if (!bot || !old || old.some(({ id }) => id === bot.id)) return null;
      const renewed = await dispatch(rotateBotToken(bot.id));
      return renewed?.ok ? { bot, token: renewed.token } : undefined;
    };
  };

export const setBotHandle = (botId: number, handle: string) =>
  changeFor('setBotHandle', { botId, handle }, asHandle);

/**
 * The store gets the name from the answer, not the one that was typed: ' Повтор ' is stored as
 * 'Повтор'.
 */
export const setBotName = (botId: number, name: string) =>
  changeFor('setBotName', { botId, name }, asName, (saved) =>
    botProfileUpdated({ botId, name: saved.name }),
  );

/** A text that is left out stays as it is. */
export const setBotDescription = (botId: number, texts: { description?: string; about?: string }) =>
  changeFor('setBotDescription', { botId, ...texts }, asTexts, ({ description, about }) =>
    botProfileUpdated({ botId, description, about }),
  );

/** An empty text takes the picture away. */
export const setBotAvatar = (botId: number, avatar: string) =>
  changeFor('setBotAvatar', { botId, avatar }, asTexts, (saved) =>
    botProfileUpdated({ botId, avatar: saved.avatar ?? avatar }),
  );
