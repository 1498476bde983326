/*
 * Keeps the list of bots in one group or channel and shows the sheets that add or remove one. The
 * list is loaded while the user manages the chat and is connected. A change is sent to the server
 * first and reaches the local list only once it has succeeded. Loading and removing share a
 * counter that decides whether an arriving list may still replace the state.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';

import { keepTrying } from '@/lib/keepTrying';
import { markPlace } from '@/navigation/place';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { useActionSheet } from '@/ui/sheet';
import { CANCEL, confirmButtons } from '@/ui/sheet/buttons';

import type { BotSummary } from '../botEditorRoute';
import { botErrorText } from '../errorTexts';
import {
  addBotToChannel,
  addBotToGroup,
  loadChannelBots,
  loadGroupBots,
  loadMyBots,
  removeBotFromChannel,
  removeBotFromGroup,
} from '../requests';

/**
 * Both entries need the same keys: the hook picks one by type and doesn't look at the type again.
 */
const KINDS = {
  group: {
    load: loadGroupBots,
    add: addBotToGroup,
    remove: removeBotFromGroup,
    removal: 'Убрать из группы',
    allAreHere: 'Все ваши боты уже в группе',
    whatItMay: 'Бот сможет присылать сообщения в эту группу.',
  },
  channel: {
    load: loadChannelBots,
    add: addBotToChannel,
    remove: removeBotFromChannel,
    removal: 'Убрать из канала',
    allAreHere: 'Все ваши боты уже в канале',
    whatItMay: 'Бот сможет публиковать посты в этом канале.',
  },
};

const labelOf = ({ name, handle }: BotSummary) => (handle ? `${name} (@${handle})` : name);

/** The bots of a group or channel, for those who manage it; null until they are known. */
export const useChatBots = (type: keyof typeof KINDS, chatId: number, isManager: boolean) => {
  const kind = KINDS[type];
  const dispatch = useAppDispatch();
  const showSheet = useActionSheet();
  const isConnected = useAppSelector(selectIsConnected);
  const [bots, setBots] = useState<readonly BotSummary[] | null>(null);
  /** Only the newest list counts, and none that was asked for before a bot was removed. */
  const newest = useRef(0);

  const load = async () => {
    // The number is taken before the request. If loads 1 and 2 overlap and the answer to 1 comes
    // last, it finds 2 in the counter and is dropped.
    const asked = ++newest.current;
    const answer = await dispatch(kind.load(chatId));
    if (answer.bots && newest.current === asked) setBots(answer.bots);
    return answer.decided;
  };
  // load is a new function on each render. As an effect event it stays out of the dependencies, so
  // a render doesn't start the loading again.
  const loadNow = useEffectEvent(load);
  useEffect(() => {
    if (isManager && isConnected) return keepTrying(() => loadNow());
  }, [chatId, isManager, isConnected]);

  const tellError = (code: string) => showSheet('Не получилось', botErrorText(code));

  /** Tells whether it was made. That counts also for whoever has gone on to another screen and comes back. */
  const change = async (request: typeof kind.add, bot: BotSummary) => {
    const isStillHere = markPlace();
    const { ok, code } = await dispatch(request(bot.id, chatId));
    // An error isn't shown over another screen, but the result is still returned, so the list
    // follows either way.
    if (!ok && isStillHere()) tellError(code);
    // Another device may have made it before, or nobody knows.
    if (!ok) void load();
    return ok;
  };

  const add = async (bot: BotSummary) => {
    if (!(await change(kind.add, bot))) return;
    // A list that came meanwhile may hold the bot already, and appending it again would give two
    // rows with one key.
    setBots((before) =>
      before?.some(({ id }) => id === bot.id) ? before : [...(before ?? []), bot],
    );
    // This also raises the counter, so a list asked for before the bot was added can't take it
    // away again.
    await load();
  };

  const remove = async (bot: BotSummary) => {
    if (!(await change(kind.remove, bot))) return;
    // A list still on its way may contain the removed bot. Raising the counter without a new load
    // makes that answer too old to count.
    newest.current += 1;
    setBots((before) => before && before.filter(({ id }) => id !== bot.id));
  };

  const chooseBot = async () => {
    const isStillHere = markPlace();
    const { bots: own } = await dispatch(loadMyBots());
    if (!isStillHere()) return;
    if (!own) {
      tellError('UNKNOWN');
      return;
    }
    const others = own.filter(({ id }) => !bots?.some((bot) => bot.id === id));
    // This has to be asked before others: without any bots of one's own, others is empty too, and
    // the sheet would say that all of them are here.
    if (!own.length) {
      showSheet('У вас пока нет ботов', 'Создайте бота: Настройки → Мои боты → Создать');
    } else if (!others.length) showSheet(kind.allAreHere);
    else {
      showSheet('Добавить бота', kind.whatItMay, [
        ...others.map((bot) => ({ text: labelOf(bot), onPress: () => void add(bot) })),
        CANCEL,
      ]);
    }
  };

  const openBot = (bot: BotSummary) =>
    showSheet(
      labelOf(bot),
      undefined,
      confirmButtons(kind.removal, () => void remove(bot)),
    );

  // Someone who no longer manages the chat gets null, even if a list was loaded before.
  return { bots: isManager ? bots : null, openBot, chooseBot: () => void chooseBot() };
};
