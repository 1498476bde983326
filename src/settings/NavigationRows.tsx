/*
 * Builds the settings rows that lead to other places in the app. Settings screens are opened by
 * name through one small hook, while the user's own page and the chats are opened by kind and id.
 * The row for invitations is folded away while they are off, and the support row depends on a bot
 * id in the store.
 */
import { fetchBotInfo } from '@/bots/requests';
import { useOpenFromTab } from '@/navigation/openFunctions';
import type { SettingsPaneScreen } from '@/navigation/types';
import { selectMyUserId } from '@/session/selectors';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { Card, NavRow } from '@/ui/cards';
import { Folding } from '@/ui/layout/Folding';

import { useInvitesEnabled } from './invites/useInvitesEnabled';

/**
 * A hook, so it is called while rendering; the function it returns is a new one on each render.
 */
export const useOpenSettings = () => {
  const open = useOpenFromTab();
  return (screen: SettingsPaneScreen) => open({ kind: 'settings', screen });
};

/** What leads to the account's own views, chats and stories. */
export function NavigationRows() {
  const open = useOpenFromTab();
  const openSettings = useOpenSettings();
  const userId = useAppSelector(selectMyUserId);
  const hasInvites = useInvitesEnabled();

  // There is no separate target for the story: the row opens the page of the signed-in user.
  // Without a user id the press does nothing.
  const openStory = () => userId !== null && open({ kind: 'user', userId });
  // The saved messages are the user's chat with themselves, so the chat id is their own user id.
  const openSaved = () =>
    userId !== null && open({ kind: 'chat', chatId: userId, chatType: 'user' });

  return (
    <>
      <Card>
        <NavRow icon="user" label="Мой профиль" onPress={() => openSettings('editProfile')} />
        <NavRow icon="image" label="Моя история" onPress={openStory} divided />
      </Card>
      <Card>
        <NavRow icon="bookmark" label="Избранное" onPress={openSaved} />
        <NavRow
          icon="phone"
          label="Недавние звонки"
          onPress={() => openSettings('recentCalls')}
          divided
        />
        <NavRow
          icon="clock"
          label="Запланированные"
          onPress={() => openSettings('scheduled')}
          divided
        />
      </Card>
      <Card>
        <NavRow icon="cpu" label="Мои боты" onPress={() => openSettings('bots')} />
        <NavRow
          icon="smartphone"
          label="Устройства"
          onPress={() => openSettings('devices')}
          divided
        />
        <Folding open={hasInvites}>
          <NavRow icon="gift" label="Приглашения" onPress={() => openSettings('invites')} divided />
        </Folding>
      </Card>
    </>
  );
}

/** Leads to the chat with the support's bot, where there is one. */
export function SupportRow() {
  const dispatch = useAppDispatch();
  const open = useOpenFromTab();
  const botId = useAppSelector(({ support }) => support.botId);
  // Comes after the hooks, because React needs them called in the same order on every render, with
  // or without a bot.
  if (!botId) return null;

  const openSupport = () => {
    // Not awaited, so the chat opens at once, even if the bot's details are slow to come.
    void dispatch(fetchBotInfo(botId, { opening: true }));
    open({ kind: 'chat', chatId: botId, chatType: 'bot' });
  };
  return (
    <Card>
      <NavRow icon="help-circle" label="Задать вопрос" onPress={openSupport} />
    </Card>
  );
}
