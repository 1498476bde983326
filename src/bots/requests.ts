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
import { load } from '@/store/load';
import { needed } from '@/store/needed';
import type { AppThunk } from '@/store/types';

import type { BotSummary } from './botEditorRoute';

const { botInfoLoaded, botProfileUpdated } = chatsActions;

type BotLookup = 'found' | 'notFound' | 'failed';

const asCommandFields = asOpenRecord({ command: asFilledText, description: asText }, 'command');

const asCommand: Reader<BotCommand> = (value) => {
  const fields = asCommandFields(value);
  return fields && { command: fields.command, description: fields.description ?? '' };
};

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
        if (!known) return [];
        const { id, name, handle, avatar, description, about, verified, commands = [] } = known;
        const info = { name, handle, avatar, description, about, verified, commands };
        return [botInfoLoaded({ botId: id, ...info })];
      }),
    );
    if (reply?.ok && asBotInfo(reply.fields.bot)) return 'found';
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

type Brought<T> = ({ ok: true } & T) | { ok: false; error: string };

/** Sends a request and reads what its reply must bring; one without it counts as refused. */
const ask = async <T extends keyof SessionRequests, Value extends object>(
  type: T,
  fields: SessionRequests[T],
  read: Reader<Value>,
): Promise<Brought<Value>> => {
  const reply = await request(type, fields, confirmed);
  const value = reply.ok && read(reply.fields);
  return value ? { ok: true, ...value } : { ok: false, error: reply.code };
};

/** Null when nobody answered or the server refused. */
const botList =
  <T extends keyof SessionRequests>(
    type: T,
    fields: SessionRequests[T],
  ): AppThunk<Promise<BotSummary[] | null>> =>
  async () => {
    const reply = await request(type, fields, confirmed);
    return reply.ok ? (asListOf(asBotSummary)(reply.fields.bots) ?? []) : null;
  };

/** Resolves to the code of what went wrong, null when nothing did. */
const change =
  <T extends keyof SessionRequests>(
    type: T,
    fields: SessionRequests[T],
  ): AppThunk<Promise<string | null>> =>
  async () => {
    const { ok, code } = await request(type, fields, confirmed);
    return ok ? null : code;
  };

export const loadMyBots = () => botList('getMyBots', {});
export const loadGroupBots = (roomId: number) => botList('getGroupBots', { roomId });
export const loadChannelBots = (channelId: number) => botList('getChannelBots', { channelId });

export const addBotToGroup = (botId: number, roomId: number) =>
  change('addBotToGroup', { botId, roomId });
export const removeBotFromGroup = (botId: number, roomId: number) =>
  change('removeBotFromGroup', { botId, roomId });
export const addBotToChannel = (botId: number, channelId: number) =>
  change('addBotToChannel', { botId, channelId });
export const removeBotFromChannel = (botId: number, channelId: number) =>
  change('removeBotFromChannel', { botId, channelId });

export const setBotPrivacy = (botId: number, privacy: boolean) =>
  change('setBotPrivacy', { botId, privacy });
export const deleteBot = (botId: number) => change('deleteBot', { botId });

const asCreated = asRecord({ bot: asBotSummary, token: asFilledText });
const asToken = asRecord({ token: asFilledText });
const asHandle = asRecord({ handle: asFilledText });
const asName = asRecord({ name: asFilledText });

/**
 * The token is in this answer and nowhere else: it must never be stored. `isRepeated`: an earlier try wasn't
 * answered. Then the bot may be there already, with a token that nobody has seen.
 */
export const createBot =
  (
    name: string,
    handle: string,
    isRepeated = false,
  ): AppThunk<Promise<Brought<{ bot: BotSummary; token: string }>>> =>
  async (dispatch) => {
    const created = await ask('createBot', { name, handle }, asCreated);
    if (created.ok || created.error !== 'TAKEN' || !isRepeated) return created;
    const bots = await dispatch(loadMyBots());
    const bot = bots?.find((own) => own.name === name && own.handle === handle);
    const renewed = bot && (await dispatch(rotateBotToken(bot.id)));
    return bot && renewed?.ok ? { ...renewed, bot } : created;
  };

/** The token so far stops working; for the new one the same holds as above. */
export const rotateBotToken = (botId: number) => () => ask('rotateBotToken', { botId }, asToken);
export const setBotHandle = (botId: number, handle: string) => () =>
  ask('setBotHandle', { botId, handle }, asHandle);

export const setBotName =
  (botId: number, name: string): AppThunk<Promise<Brought<{ name: string }>>> =>
  async (dispatch) => {
    const saved = await ask('setBotName', { botId, name }, asName);
    if (saved.ok) dispatch(botProfileUpdated({ botId, name: saved.name }));
    return saved;
  };

const asTexts = asOpenRecord({ description: asText, about: asText });

/** A text that is left out stays as it is. */
export const setBotDescription =
  (
    botId: number,
    texts: { description?: string; about?: string },
  ): AppThunk<Promise<string | null>> =>
  async (dispatch) => {
    const { ok, code, fields } = await request('setBotDescription', { botId, ...texts }, confirmed);
    if (!ok) return code;
    const { description, about } = asTexts(fields) ?? {};
    dispatch(botProfileUpdated({ botId, description, about }));
    return null;
  };

/** An empty text takes the picture away. */
export const setBotAvatar =
  (botId: number, avatar: string): AppThunk<Promise<string | null>> =>
  async (dispatch) => {
    const { ok, code, fields } = await request('setBotAvatar', { botId, avatar }, confirmed);
    if (!ok) return code;
    dispatch(botProfileUpdated({ botId, avatar: asText(fields.avatar) ?? avatar }));
    return null;
  };
