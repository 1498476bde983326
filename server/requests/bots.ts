/*
 * Answers requests about bots: public facts, presses of message buttons, the owner's settings, and
 * places in groups and channels. A bot itself holds the sets of groups and channels it is in, so a
 * place's list is found by looking through the bots. Handlers return a refusal or a reply, and
 * those made with ownBotRequest may return nothing for a plain success. Changes are made directly
 * on the records in the world, after the checks have passed.
 */
import type { Backend } from '../backend';
import { exactly, flag, id, optional, text, type Fields, type Values } from '../check';
import { channelRequest } from './channelRequest';
import { groupRequest } from './groupRequest';
import { refusal, sessionRequest, type RequestType, type Session } from './request';
import { buttonAnswers } from '../content/buttonAnswers';
import { editMessage, sendMessage } from '../live/talk';
import { botsOf, MOST_BOTS, newBot, newToken } from '../world/bots';
import { handleFault, normalizedHandle } from '../world/handles';
import { isPhotoAddress } from '../world/photos';
import type { Bot } from '../world/records';
import { mayRead } from '../world/rights';

const LONGEST_NAME = 64;
const LONGEST_DESCRIPTION = 512;
const LONGEST_ABOUT = 120;

/**
 * The limit counts the trimmed name, so 64 characters with spaces around them pass and spaces
 * alone do not. Callers must store the trimmed form.
 */
const isName = (name: string) => name.trim().length > 0 && name.trim().length <= LONGEST_NAME;

/**
 * Names its fields one by one, so a new field of the record, like the existing token and owner,
 * does not get into replies by itself.
 */
const summary = ({ id, name, handle, avatar }: Bot) => ({ id, name, handle, avatar });

/**
 * Even the owner's view leaves the token out; createBot and rotateBotToken add it to their replies
 * themselves.
 */
const ownSummary = (bot: Bot) => {
  const { privacy, description, about } = bot;
  return { ...summary(bot), privacy, description, about };
};

/** For the bot's owner; `act` may leave the reply out when there is nothing to tell. */
const ownBotRequest = <V extends object>(
  fields: Fields<V>,
  act: (fields: Values<V>, bot: Bot, session: Session) => unknown,
) =>
  sessionRequest<object>({ ...fields, botId: id }, (values, session) => {
    // The cast is needed because the request is typed as a plain object. The id is there at run
    // time, since botId is added to the fields after the caller's own.
    const { botId } = values as { botId: number };
    const bot = session.backend.world.bots.get(botId);
    if (!bot) return refusal('NOT_FOUND');
    if (bot.owner !== session.person.id) return refusal('FORBIDDEN');
    // Only null and undefined become the plain success; anything else an act returns is sent as
    // the reply, even false.
    return act(values as Values<V>, bot, session) ?? { status: true };
  }) as RequestType<Session, Values<V> & { botId: number }>;

type Places = 'groups' | 'channels';

/**
 * Goes through every bot in the world, so the cost grows with their total number and not with
 * those in the place.
 */
const botsIn = ({ world }: Backend, places: Places, placeId: number) => ({
  status: true,
  bots: [...world.bots.values()].filter((bot) => bot[places].has(placeId)).map(summary),
});

/** Only one's own: nobody else's program is to read along. */
const addBot = (session: Session, botId: number, places: Places, placeId: number) => {
  const bot = session.backend.world.bots.get(botId);
  // A missing bot has an undefined owner, which matches nobody, so one comparison catches both
  // cases and the inner choice names the right one. After this line the bot is known to exist.
  if (bot?.owner !== session.person.id) return refusal(bot ? 'FORBIDDEN' : 'NOT_FOUND');
  // Adding a bot that is already there changes nothing and still counts as a success.
  bot[places].add(placeId);
};

const removeBot = ({ world }: Backend, botId: number, places: Places, placeId: number) => {
  // Deleting from a set gives false when there was nothing to delete, so an unknown bot and a bot
  // that was not in this place get the same answer. The owner is not asked for here, unlike in
  // addBot: a manager can also take out somebody else's bot.
  if (!world.bots.get(botId)?.[places].delete(placeId)) return refusal('NOT_FOUND');
};

export const botRequests = {
  /** A reply without a bot says that there is none. */
  getBotInfo: sessionRequest(
    { botId: id, opening: optional(exactly(true)) },
    ({ botId }, { backend: { world } }) => {
      const bot = world.bots.get(botId);
      if (!bot) return { status: true };
      const { description, about, commands } = bot;
      const info = { ...summary(bot), description, about, commands, verified: false };
      return { status: true, bot: info };
    },
  ),

  botCallback: sessionRequest(
    { messageId: id, callbackData: text },
    ({ messageId, callbackData }, { backend, person }) => {
      const message = backend.world.messages.get(messageId);
      // A missing message and one the person may not read give the same refusal, so the reply does
      // not reveal which it was.
      if (!message || !mayRead(backend.world, person.id, message)) return refusal('FORBIDDEN');
      // The keyboard is a list of rows, flattened for the search. A message without one has no
      // buttons, and any press on it ends in CALLBACK_NOT_FOUND.
      const buttons = message.inlineKeyboard?.flat() ?? [];
      if (!buttons.some((button) => button.callbackData === callbackData)) {
        return refusal('CALLBACK_NOT_FOUND');
      }
      // A button without a prepared answer is still a success: all three values are undefined and
      // nothing is edited or sent.
      const { toast, rewritten, said } = buttonAnswers[callbackData] ?? {};
      if (rewritten) editMessage(backend, message, { text: rewritten, inlineKeyboard: [] });
      // Sent in the name of the message's author, not of the person who pressed.
      if (said) sendMessage(backend, message.chat, { from: message.from, text: said });
      return { status: true, toast };
    },
  ),

  getMyBots: sessionRequest({}, (_, { backend: { world }, person }) => ({
    status: true,
    bots: botsOf(world, person.id).map(ownSummary),
  })),

  createBot: sessionRequest({ name: text, handle: text }, ({ name, handle }, session) => {
    const { world } = session.backend;
    const owner = session.person.id;
    // The checks run from limit to name to handle and the first fault is the one reported. No id
    // is taken and nothing is stored until all have passed.
    if (botsOf(world, owner).length >= MOST_BOTS) return refusal('LIMIT');
    if (!isName(name)) return refusal('INVALID_NAME');
    // There is no bot yet, so 0 stands where setBotHandle passes the bot's own id.
    const fault = handleFault(world, handle, 'bot', 0);
    if (fault) return refusal(fault);
    const facts = { name: name.trim(), handle: normalizedHandle(handle), owner };
    const bot = newBot({ id: world.newId(), ...facts });
    world.bots.set(bot.id, bot);
    return { status: true, bot: ownSummary(bot), token: bot.token };
  }),

  rotateBotToken: ownBotRequest({}, (_, bot) => {
    // Overwrites the stored token, so the record holds just the new one.
    bot.token = newToken(bot.id);
    return { status: true, token: bot.token };
  }),

  deleteBot: ownBotRequest({}, (_, bot, { backend }) => {
    // The bot's places go with its record, since the sets are kept there. The braces matter:
    // without them the boolean from delete would be sent as the reply.
    backend.world.bots.delete(bot.id);
  }),

  setBotPrivacy: ownBotRequest({ privacy: flag }, ({ privacy }, bot) => {
    bot.privacy = privacy;
  }),

  setBotHandle: ownBotRequest({ handle: text }, ({ handle }, bot, { backend: { world } }) => {
    const fault = handleFault(world, handle, 'bot', bot.id);
    if (fault) return refusal(fault);
    bot.handle = normalizedHandle(handle);
    // Sends back the stored form, which can differ from what was typed.
    return { status: true, handle: bot.handle };
  }),

  setBotName: ownBotRequest({ name: text }, ({ name }, bot) => {
    if (!isName(name)) return refusal('INVALID_NAME');
    bot.name = name.trim();
    return { status: true, name: bot.name };
  }),

  setBotDescription: ownBotRequest(
    { description: optional(text), about: optional(text) },
    ({ description, about }, bot) => {
      // Both lengths are checked before either text is stored, so a description is not saved when
      // the about text is too long.
      if ((description?.length ?? 0) > LONGEST_DESCRIPTION) return refusal('INVALID_DESCRIPTION');
      if ((about?.length ?? 0) > LONGEST_ABOUT) return refusal('INVALID_ABOUT');
      // A text that was left out keeps the old value. An empty one is not undefined and replaces
      // it, which is how a description is cleared.
      bot.description = description ?? bot.description;
      bot.about = about ?? bot.about;
      return { status: true, description, about };
    },
  ),

  setBotAvatar: ownBotRequest({ avatar: text }, ({ avatar }, bot) => {
    // An empty avatar skips the address check and is stored as it is.
    if (avatar && !isPhotoAddress(avatar)) return refusal('INVALID_AVATAR');
    bot.avatar = avatar;
    return { status: true, avatar };
  }),

  getGroupBots: groupRequest('manager', {}, ({ roomId }, { backend }) =>
    botsIn(backend, 'groups', roomId),
  ),
  addBotToGroup: groupRequest('manager', { botId: id }, ({ botId, roomId }, session) =>
    addBot(session, botId, 'groups', roomId),
  ),
  removeBotFromGroup: groupRequest('manager', { botId: id }, ({ botId, roomId }, { backend }) =>
    removeBot(backend, botId, 'groups', roomId),
  ),

  getChannelBots: channelRequest('manager', {}, ({ channelId }, { backend }) =>
    botsIn(backend, 'channels', channelId),
  ),
  addBotToChannel: channelRequest('manager', { botId: id }, ({ botId, channelId }, session) =>
    addBot(session, botId, 'channels', channelId),
  ),
  removeBotFromChannel: channelRequest(
    'manager',
    { botId: id },
    ({ botId, channelId }, { backend }) => removeBot(backend, botId, 'channels', channelId),
  ),
};
