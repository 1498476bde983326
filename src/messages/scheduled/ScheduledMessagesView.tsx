/*
 * Shows the messages that wait to be sent, of one chat or of all chats, and lets the user change
 * their time or text or cancel them. The list comes from the store; it is asked for again when the
 * connection returns, and its messages count as seen while the screen is in focus. A press on a
 * row opens a sheet, whose choice can open an editor inside that row. Saving closes the editor
 * before the request goes out, and a change that couldn't be saved is kept in the store, from
 * where the editor opens again with it.
 */
import { useIsFocused } from 'expo-router';
import { useCallback, useEffect, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { selectChatList } from '@/chats/selectors/chatList';
import { KeyboardArea } from '@/platform/typing/KeyboardArea';
import { chatKey, type ChatType } from '@/store/chatKey';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { SettingsPaneHeader } from '@/ui/controls';
import { Screen } from '@/ui/layout/Screen';
import { useBottomSlotPad } from '@/ui/layout/slotPads';
import { RowList } from '@/ui/list/RowList';
import { useKeyboardSafeSheet } from '@/ui/sheet';
import { CANCEL } from '@/ui/sheet/buttons';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

import { loadScheduledMessages, scheduledSeen } from './requests';
import {
  type ScheduledEdit,
  ScheduledRow,
  type ScheduledRowHandlers,
  sendTimeOf,
} from './ScheduledRow';
import { selectScheduledAll, selectScheduledForChat } from './selectors';
import { scheduledActions, type ScheduledChanges, type ScheduledMessage } from './slice';
import { useScheduledChanges } from './useScheduledChanges';

interface ScheduledMessagesViewProps {
  /** With the next one: only that chat's. */
  chatId?: number;
  chatType?: ChatType;
  embedded?: boolean;
  onBack?: () => void;
}

/** What will be sent later, and how to change or cancel it. */
export function ScheduledMessagesView({
  chatId,
  chatType,
  embedded = false,
  onBack,
}: ScheduledMessagesViewProps) {
  // A chat is named by both values together. With either missing the list covers all chats, and
  // the rows get titles to tell them apart.
  const isOneChat = !!chatId && !!chatType;
  const messages = useScheduled(isOneChat ? chatId : 0, chatType);
  const titles = useTitles(!isOneChat);
  const { edited, isBusy, onPress, onSave, onCloseEditor } = useEditing();
  const bottomGap = useBottomSlotPad(0);

  const renderRow = useCallback(
    (message: ScheduledMessage) => (
      <ScheduledRow
        message={message}
        title={titles?.get(chatKey(message.chatId, message.chatType))}
        editing={edited?.id === message.id ? edited : null}
        disabled={isBusy}
        onPress={onPress}
        onSave={onSave}
        onCloseEditor={onCloseEditor}
      />
    ),
    [titles, edited, isBusy, onPress, onSave, onCloseEditor],
  );
  return (
    <View style={styles.fill}>
      {embedded && <SettingsPaneHeader title="Запланированные" onBack={onBack} />}
      <Screen edges={NO_EDGES} background="surface">
        <KeyboardArea>
          <RowList
            items={messages}
            keyOf={keyOf}
            renderRow={renderRow}
            empty={<NoMessages />}
            footer={<View style={{ height: bottomGap }} />}
          />
        </KeyboardArea>
      </Screen>
    </View>
  );
}

/** The list reaches down to the window's edge, where the keyboard comes from. */
const NO_EDGES: [] = [];

const keyOf = ({ id }: ScheduledMessage) => String(id);

function NoMessages() {
  const isLoaded = useAppSelector(({ scheduled }) => scheduled.loaded);
  return (
    <Text muted style={styles.empty}>
      {isLoaded
        ? 'Нет отложенных сообщений. Задержите кнопку отправки в чате, чтобы отправить позже.'
        : 'Загрузка…'}
    </Text>
  );
}

/** Of one chat, or with 0 of all. */
const useScheduled = (chatId: number, chatType: ChatType = 'user') => {
  const dispatch = useAppDispatch();
  const isConnected = useAppSelector(selectIsConnected);
  useEffect(() => {
    if (!isConnected) return;
    void dispatch(loadScheduledMessages(chatId ? { chatId, chatType } : undefined));
  }, [dispatch, isConnected, chatId, chatType]);
  // selectScheduledForChat builds a selector for the chat, so it is kept as long as the chat stays
  // the same and not built anew on each render.
  const select = useMemo(
    () => (chatId ? selectScheduledForChat(chatId, chatType) : selectScheduledAll),
    [chatId, chatType],
  );
  const messages = useAppSelector(select);
  const isFocused = useIsFocused();
  // Having been seen matters when the same thing is scheduled again after a lost answer: a seen
  // message stays and a second one is added. Behind another screen nothing has been seen.
  useEffect(() => {
    if (isFocused) scheduledSeen(messages);
  }, [isFocused, messages]);
  return messages;
};

/**
 * In the list of one chat the selector yields null, so changes in the chat list don't render this
 * view again.
 */
const useTitles = (isWanted: boolean) => {
  const rows = useAppSelector((state) => (isWanted ? selectChatList(state) : null));
  return useMemo(() => rows && new Map(rows.map(({ key, title }) => [key, title])), [rows]);
};

interface Edited extends ScheduledEdit {
  id: number;
}

/**
 * A change carries either a text or a time, so a missing text means that the time was being
 * changed. An empty text still counts as one.
 */
const modeOf = ({ text }: ScheduledChanges) => (text === undefined ? 'time' : 'text');

const useEditing = (): ScheduledRowHandlers & { edited: Edited | null; isBusy: boolean } => {
  const dispatch = useAppDispatch();
  const show = useKeyboardSafeSheet();
  const { isBusy, change, cancel } = useScheduledChanges();
  const [opened, setOpened] = useState<Edited | null>(null);
  const unsaved = useAppSelector(({ scheduled }) => scheduled.unsaved);
  // An editor that the user opened takes precedence over the unsaved change. Closing it leaves
  // that change in the store, whose editor then shows again; the next closing drops it.
  const close = () => {
    if (opened) setOpened(null);
    else dispatch(scheduledActions.notSaved(null));
  };

  return {
    edited: opened ?? (unsaved && { id: unsaved.id, mode: modeOf(unsaved), unsaved }),
    isBusy,
    onCloseEditor: close,
    // close comes first, because it may clear `unsaved`, which a failing change fills again. An
    // empty text is ignored, and so is an unchanged one: 'Позже' from the editor equals a stored '
    // Позже '. A change of time has no text, and undefined equals neither, so it goes on.
    onSave: ({ id, text }, changes) => {
      close();
      const isSame = changes.text === (text ?? '').trim();
      if (changes.text === '' || isSame) return;
      void change(id, changes, () => dispatch(scheduledActions.notSaved({ id, ...changes })));
    },
    onPress: (message) => {
      const { id, text } = message;
      show(sendTimeOf(message), text || undefined, [
        {
          text: 'Изменить время',
          icon: 'clock',
          onPress: () => setOpened({ id, mode: 'time' }),
        },
        {
          text: 'Изменить текст',
          icon: 'edit-2',
          onPress: () => setOpened({ id, mode: 'text' }),
        },
        {
          text: 'Отменить отправку',
          icon: 'x-circle',
          style: 'destructive',
          onPress: () => void cancel(id),
        },
        CANCEL,
      ]);
    },
  };
};

const styles = StyleSheet.create({
  fill: { flex: 1 },
  empty: { paddingTop: 120, paddingHorizontal: theme.space.xl, textAlign: 'center' },
});
