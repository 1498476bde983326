/*
 * Shows the chats as a list whose rows can be swiped, with stories above it and a refresh on
 * pulling down. The rows come from `useCalmChatList`, whose `hold` is handed to the swipe area to
 * hear of touches. `renderRow` joins each row to handlers that are shared by all of them and take
 * the chat as arguments. For this to stay cheap, the handlers must keep their identity from render
 * to render. An empty list shows either a spinner or an invitation, depending on whether the chats
 * have been loaded.
 */
import { useCallback, useRef, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';

import { setChatMuted, setChatPinned } from '@/chats/member/requests';
import type { ChatListRow } from '@/chats/selectors/chatRow';
import { loadTimeline } from '@/chats/timeline';
import { useTypingSweep } from '@/chats/typing/useTypingSweep';
import type { SwipeAreaProps } from '@/platform/lists/rowTouch';
import { SwipeArea } from '@/platform/lists/SwipeArea';
import { windowSize } from '@/platform/windowSize';
import type { ChatKey, ChatType } from '@/store/chatKey';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { RowList } from '@/ui/list/RowList';
import { useActionSheetOpen } from '@/ui/sheet';
import { Text } from '@/ui/text';
import { useTheme, useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { ChatRow, type ChatRowHandlers } from './ChatRow';
import type { RowActionsHandle } from './ChatRowActions';
import { TodayContext, useToday } from './today';
import { useCalmChatList } from './useCalmChatList';
import { useDeleteChat } from './useDeleteChat';
import { useRowMenu } from './useRowMenu';
import { useStoriesAbove } from './useStoriesAbove';

interface ChatListViewProps {
  /** Keeps its identity: all rows are drawn again when it changes. */
  onSelect: ChatRowHandlers['onSelect'];
  /** The chat that is open beside the list. */
  selectedKey: ChatKey | null;
}

export function ChatListView({ onSelect, selectedKey }: ChatListViewProps) {
  const dispatch = useAppDispatch();
  const styles = useThemedStyles(createStyles);
  const { rows, hold } = useCalmChatList();
  const today = useToday();
  const onLongPress = useRowMenu();
  const onDelete = useDeleteChat();
  const openRow = useOneOpenRow();
  // `onPullDown` is split off because it belongs to the refresh; the rest goes to the list with
  // its header and scrolling.
  const { onPullDown, ...stories } = useStoriesAbove();
  const refresh = useRefresh(onPullDown);
  useTypingSweep();
  // Counted once, when the list mounts. A window that is resized later doesn't change it.
  const [firstRows] = useState(countFirstRows);

  // `pinned` is the state the chat is in now, and the request carries the opposite: `true` asks
  // for `false`. Muting works the same way.
  const onTogglePin = useCallback(
    (chatId: number, chatType: ChatType, pinned: boolean) =>
      void dispatch(setChatPinned(chatId, chatType, !pinned)),
    [dispatch],
  );
  const onToggleMute = useCallback(
    (chatId: number, chatType: ChatType, muted: boolean) =>
      void dispatch(setChatMuted(chatId, chatType, !muted)),
    [dispatch],
  );
  // A new selection makes a new function, so the list goes through its rows again. `ChatRow`
  // compares its props and can skip the rows whose `selected` stayed the same.
  const renderRow = useCallback(
    (row: ChatListRow) => (
      <ChatRow
        row={row}
        selected={row.key === selectedKey}
        selectedStyle={styles.selected}
        onSelect={onSelect}
        onLongPress={onLongPress}
        onTogglePin={onTogglePin}
        onToggleMute={onToggleMute}
        onDelete={onDelete}
        {...openRow}
      />
    ),
    [selectedKey, styles, onSelect, onLongPress, onTogglePin, onToggleMute, onDelete, openRow],
  );

  return (
    <TodayContext value={today}>
      <SwipedList onTouch={hold}>
        <RowList
          items={rows}
          keyOf={keyOf}
          renderRow={renderRow}
          firstRows={firstRows}
          empty={<NoChats />}
          {...refresh}
          header={stories.header}
          isHeaderMoving={stories.isMoving}
          onScroll={stories.onScroll}
          keyboardDismissMode="on-drag"
        />
      </SwipedList>
    </TodayContext>
  );
}

/** The finger whose long press opened a menu doesn't move the row under it. */
function SwipedList(props: Omit<SwipeAreaProps, 'enabled'>) {
  // The sheet's state is read here and not in `ChatListView`, so opening a sheet renders this
  // wrapper again without rendering the list's own component.
  return <SwipeArea enabled={!useActionSheetOpen()} {...props} />;
}

const keyOf = ({ key }: ChatListRow) => key;

/**
 * An estimate that only serves to count the first rows; no row is given this height.
 */
const ROW_HEIGHT = 65;
/** The title, the search field and the tabs. */
const OTHER_HEIGHT = 170;

/**
 * A window 800 high leaves 630 for rows, which is 9.7 of them, so 10 are drawn first. A window
 * lower than the other parts would give zero or less, hence the minimum of one.
 */
const countFirstRows = () =>
  Math.max(1, Math.ceil((windowSize().height - OTHER_HEIGHT) / ROW_HEIGHT));

function NoChats() {
  const { color } = useTheme();
  const styles = useThemedStyles(createStyles);
  // Until the chats are loaded, an empty list doesn't mean that there are none.
  const loaded = useAppSelector(({ chats }) => chats.loaded);
  return (
    <View style={styles.empty}>
      {loaded ? (
        <>
          <Text variant="title" weight="bold">
            Пока нет чатов
          </Text>
          <Text muted>Начните новый чат</Text>
        </>
      ) : (
        <ActivityIndicator color={color.accent} />
      )}
    </View>
  );
}

/**
 * `onPullDown` is called before the load starts, and `refreshing` stays true while the load is
 * awaited.
 */
const useRefresh = (onPullDown: () => void) => {
  const dispatch = useAppDispatch();
  const [refreshing, setRefreshing] = useState(false);
  const onRefresh = async () => {
    onPullDown();
    setRefreshing(true);
    await dispatch(loadTimeline());
    setRefreshing(false);
  };
  return { refreshing, onRefresh };
};

/** Closes the row whose actions are uncovered as soon as another one uncovers its own. */
const useOneOpenRow = (): Pick<ChatRowHandlers, 'onWillOpen' | 'onDidClose'> => {
  // A ref, because nothing is drawn from it: a row that opens needn't render the list again.
  const open = useRef<{ key: ChatKey; handle: RowActionsHandle } | null>(null);
  // The initializer runs once, so both handlers stay the same for the life of the list and never
  // cause a new `renderRow`.
  const [handlers] = useState(() => ({
    onWillOpen(key: ChatKey, handle: RowActionsHandle) {
      // A row that reports again under its own key must not be closed by its own movement; only
      // its handle is replaced.
      if (open.current && open.current.key !== key) open.current.handle.close();
      open.current = { key, handle };
    },
    onDidClose(key: ChatKey) {
      // When B opens while A is open, B is recorded at once and A reports its closing later. The
      // comparison keeps that late report from forgetting B.
      if (open.current?.key === key) open.current = null;
    },
  }));
  return handlers;
};

const createStyles = ({ color, space }: ThemeTokens) =>
  StyleSheet.create({
    selected: { backgroundColor: color.overlay },
    empty: { paddingTop: 120, alignItems: 'center', gap: space.xs },
  });
