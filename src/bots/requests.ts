import { chatsActions } from '@/chats/slice';
import type { BotCommand } from '@/chats/types';
import {
  asFilledText,
  asFlag,
  asId,
  asListOf,
  asOpenRecord,
  asText,
  orNull,
  type Reader,
} from '@/lib/readers';
import { request } from '@/lib/request';
import { searchHandles } from '@/people/handles/requests';
import type { UserSearchHit } from '@/people/types';
import { load } from '@/store/load';
import type { AppThunk } from '@/store/types';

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
    about: asText,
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
      load(request('getBotInfo', fields, { needsStatus: true }), ({ ok, fields: { bot } }) => {
        const known = ok && asBotInfo(bot);
        if (!known) return [];
        const { id, name, handle, avatar, description, about, verified, commands = [] } = known;
        const info = { name, handle, avatar, description, about, verified, commands };
        return [chatsActions.botInfoLoaded({ botId: id, ...info })];
      }),
    );
    if (reply?.ok && asBotInfo(reply.fields.bot)) return 'found';
    return reply?.fields.status === true && !reply.fields.bot ? 'notFound' : 'failed';
  };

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
