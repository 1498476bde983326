/*
 * Lists the chats that can receive the chosen messages or post, and acts on the one that is
 * pressed. What to forward is read from the route parameters through `toForward`, once to draw the
 * screen and once more inside the press handler. A press either sends the post to that chat, or
 * marks the messages that are still loaded as being forwarded and leaves them for the chat that
 * opens.
 */
import { Stack, useNavigation, useRouter } from 'expo-router';
import { memo, useCallback } from 'react';
import { StyleSheet } from 'react-native';

import { ChatListItem } from '@/chats/list/ChatListItem';
import { TodayContext, useToday } from '@/chats/list/today';
import { selectForwardTargets } from '@/chats/selectors/chatList';
import type { ChatListRow } from '@/chats/selectors/chatRow';
import { chatSelection } from '@/navigation/routes';
import { useOpenFromModal } from '@/navigation/useOpenFromModal';
import { useParams } from '@/navigation/useParams';
import { useAppSelector, useAppStore } from '@/store/hooks';
import { Screen } from '@/ui/layout/Screen';
import { RowList } from '@/ui/list/RowList';
import { Text } from '@/ui/text';

import { sendMessage } from '../outbox/sendMessage';
import { postToShare } from '../sharedPost';
import { messagesActions } from '../slice';
import { loadedOf, toForward } from './params';

/** Where the chosen messages go. Their chat's composer takes them over; a post is sent at once. */
export function ForwardScreen() {
  const { messageIds, postId } = toForward(useParams());
  const isChosen = messageIds.length > 0 || postId !== null;
  const targets = useAppSelector(selectForwardTargets);
  const today = useToday();
  const pick = usePick();
  // The callback changes only when `pick` does, so the memoised rows are not drawn again without
  // need.
  const renderRow = useCallback((row: ChatListRow) => <Target row={row} onPick={pick} />, [pick]);
  // The count shows from two messages up: three give `Переслать (3)`, while one message or a post
  // gives the plain word.
  const title = messageIds.length > 1 ? `Переслать (${messageIds.length})` : 'Переслать';
  return (
    <Screen background="surface">
      <Stack.Screen options={{ title }} />
      <TodayContext value={today}>
        <RowList
          items={isChosen ? targets : NOBODY}
          keyOf={keyOf}
          renderRow={renderRow}
          empty={
            <Text muted style={styles.empty}>
              {isChosen ? 'Нет чатов для пересылки' : 'Сначала выберите, что переслать'}
            </Text>
          }
        />
      </TodayContext>
    </Screen>
  );
}

/** After a reload, or from a link: nothing was chosen. */
const NOBODY: ChatListRow[] = [];

const keyOf = ({ key }: ChatListRow) => key;

interface TargetProps {
  row: ChatListRow;
  onPick: (row: ChatListRow) => void;
}

const Target = memo(function Target({ row, onPick }: TargetProps) {
  return <ChatListItem row={row} onPress={() => onPick(row)} />;
});

const usePick = () => {
  const { dispatch, getState } = useAppStore();
  const { ids, from, postId } = useParams();
  const router = useRouter();
  const navigation = useNavigation();
  const openFromModal = useOpenFromModal();

  return useCallback(
    ({ key, chatId, chatType }: ChatListRow) => {
      // A second press while the screen closes would share the post once more.
      if (!navigation.isFocused()) return;
      // Parsed here from the raw strings, because `toForward` builds a new array on each call; as
      // a dependency, its result would renew this callback on every render.
      const chosen = toForward({ ids, from, postId });
      if (chosen.postId) {
        void dispatch(sendMessage(chatId, chatType, '', { post: postToShare(chosen.postId) }));
      } else {
        // Messages that are not loaded drop out, and when none is left the press does nothing.
        const loaded = loadedOf(getState(), chosen.from, chosen.messageIds);
        if (!loaded.length) return;
        dispatch(messagesActions.forwardStarted({ fromKey: chosen.from, ids: loaded }));
        // The chat that the messages came from is returned to, not opened a second time, unless
        // there is nothing to go back to.
        if (key === chosen.from && router.canGoBack()) return router.back();
      }
      openFromModal(chatSelection({ chatId, chatType }), { keepCaller: true });
    },
    [dispatch, getState, ids, from, postId, router, navigation, openFromModal],
  );
};

const styles = StyleSheet.create({ empty: { paddingTop: 120, textAlign: 'center' } });
