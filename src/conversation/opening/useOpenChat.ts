import { useEffect, useState, useSyncExternalStore } from 'react';

import { loadBotInfo } from '@/bots/requests';
import { loadActiveCalls } from '@/calls/control/chatCalls';
import { loadChatMemberStatus } from '@/chats/member/requests';
import { loadChat } from '@/chats/requests';
import { isOpen } from '@/chats/slice';
import { subscribeChat, unsubscribeChat } from '@/chats/typing/subscriptions';
import { useTypingSweep } from '@/chats/typing/useTypingSweep';
import { loadUnread } from '@/chats/unread/requests';
import { unreadActions } from '@/chats/unread/slice';
import { keepTrying } from '@/lib/keepTrying';
import { loadHistory } from '@/messages/requests';
import { loadScheduledMessages } from '@/messages/scheduled/requests';
import { selectHasPage, selectLoadedChat } from '@/messages/selectors';
import { loadChatMemberCount } from '@/people/groups/requests';
import { chatKey, type ChatRef, type ChatType } from '@/store/chatKey';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import type { AppThunk } from '@/store/types';
import { keepCatchingUp } from '@/sync/catchUp/catchUpChat';
import { isBehind, onCaughtUp } from '@/sync/catchUp/cursors';

import { useChatFocusClaim } from './useChatFocusClaim';
import { useReadMarks } from './useReadMarks';

const loadSurroundings =
  (chatId: number, chatType: ChatType): AppThunk =>
  (dispatch) => {
    dispatch(subscribeChat(chatId, chatType));
    // Who may do what there, and which post is pinned, the channel itself says.
    if (chatType === 'channel') return;
    void dispatch(loadChatMemberStatus(chatId, chatType));
    void dispatch(loadChat(chatId, chatType));
    if (chatType === 'group') void dispatch(loadChatMemberCount(chatId, chatType));
    void dispatch(loadScheduledMessages({ chatId, chatType }));
    void dispatch(loadActiveCalls([{ chatId, chatType }]));
  };

/** Only with the last screen that shows the chat. */
const leaveChat =
  (chatId: number, chatType: ChatType): AppThunk =>
  (dispatch, getState) => {
    const key = chatKey(chatId, chatType);
    if (isOpen(getState().chats, key)) return;
    dispatch(unsubscribeChat(chatId, chatType));
    dispatch(unreadActions.closeChatRefs(key));
    dispatch(unreadActions.clearBoundary(key));
  };

/**
 * Loads the chat, keeps it up to date and marks it read, while its screen is there. Tells whether it holds the
 * newest messages: those of an earlier visit or of the cache may be old.
 */
export const useOpenChat = (chat: ChatRef) => {
  const { chatId, chatType } = chat;
  const key = chatKey(chatId, chatType);
  const dispatch = useAppDispatch();
  const isConnected = useAppSelector(selectIsConnected);
  const loaded = useAppSelector((state) => selectLoadedChat(key)(state).loaded);
  const hasPage = useAppSelector(selectHasPage(key));
  const isCounted = useAppSelector(({ unread }) => unread.live);
  const isMissingNews = useSyncExternalStore(onCaughtUp, () => isBehind(key));
  const [isCaughtUp, setCaughtUp] = useState(false);
  useTypingSweep();
  // Comes first: when this screen closes, it has to be off the list of those that show the chat.
  useChatFocusClaim(key);
  useEffect(() => () => void dispatch(leaveChat(chatId, chatType)), [dispatch, chatId, chatType]);

  // Each new connection begins anew, since the server forgets what it was asked for.
  useEffect(() => {
    if (isConnected) dispatch(loadSurroundings(chatId, chatType));
  }, [dispatch, isConnected, chatId, chatType]);
  useEffect(() => {
    if (isConnected && !loaded) return keepTrying(() => dispatch(loadHistory(chatId, chatType)));
  }, [dispatch, isConnected, loaded, chatId, chatType]);
  useEffect(() => {
    if (isConnected && !isCounted) void dispatch(loadUnread());
  }, [dispatch, isConnected, isCounted]);
  useEffect(() => {
    if (!isConnected) return;
    if (chatType === 'bot') void dispatch(loadBotInfo(chatId, { opening: true }));
    const stop = dispatch(keepCatchingUp(chatId, chatType, () => setCaughtUp(true)));
    return () => {
      stop();
      setCaughtUp(false);
    };
  }, [dispatch, isConnected, chatId, chatType]);
  useReadMarks(chat, isConnected && hasPage && isCounted && !isMissingNews);
  return loaded && isCaughtUp;
};
