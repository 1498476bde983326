/*
 * Stacks the bars that sit above a chat's messages, each of which renders nothing when it has
 * nothing to show. Small hooks read the call, the pinned ids and the scheduled messages from the
 * store, and both the bars and useHasBars go through them, so the two agree on what counts as
 * present. Taps leave through the list handle, the router or a dispatched action.
 */
import { router } from 'expo-router';
import { useMemo, type RefObject } from 'react';

import type { MessageListHandle } from '@/bubble/types';
import { selectActiveCallBar } from '@/calls/selectors';
import { callsActions } from '@/calls/slice';
import { useToday } from '@/chats/list/today';
import { selectChatMember } from '@/chats/member/selectors';
import { setSticky } from '@/chats/requests';
import { quotedPreviewText } from '@/messages/labels';
import { formatScheduleAt, scheduledCountLabel } from '@/messages/scheduled/rules';
import { selectScheduledForChat } from '@/messages/scheduled/selectors';
import { selectLoadedChat } from '@/messages/selectors';
import { chatKey, type ChatRef } from '@/store/chatKey';
import { useAppDispatch, useAppSelector } from '@/store/hooks';

import { ActiveCallBar } from './ActiveCallBar';
import { PinnedBar } from './PinnedBar';
import { VoicePlayerBar } from './VoicePlayerBar';

interface ChatBarsProps {
  chat: ChatRef;
  list: RefObject<MessageListHandle | null>;
  /** How often the pinned messages were tapped. The screen counts, since the bars go away at times. */
  pinnedTaps: [count: number, set: (count: number) => void];
}

/** The player, the ongoing call, the pinned and the scheduled messages. */
export function ChatBars(props: ChatBarsProps) {
  const { chat } = props;
  return (
    <>
      <VoicePlayerBar />
      <OngoingCall {...chat} />
      <PinnedMessages {...props} />
      <ScheduledMessages {...chat} />
    </>
  );
}

/**
 * The selector is made per chat, so it is kept between renders and made anew only when the chat
 * changes.
 */
const useOngoingCall = ({ chatId, chatType }: ChatRef) =>
  useAppSelector(useMemo(() => selectActiveCallBar(chatId, chatType), [chatId, chatType]));

/**
 * The empty list is put in outside the selector. Made inside, it would be a new array at each
 * call, which the store hook takes for a change.
 */
const usePinnedIds = ({ chatId, chatType }: ChatRef) =>
  useAppSelector(({ chats }) => chats.sticky[chatKey(chatId, chatType)]) ?? [];

const useScheduled = ({ chatId, chatType }: ChatRef) =>
  useAppSelector(useMemo(() => selectScheduledForChat(chatId, chatType), [chatId, chatType]));

/** Whether any of the bars shows. */
export const useHasBars = (chat: ChatRef) => {
  // Each hook runs on its own line before the results are joined. Inside the || chain, a true
  // value would skip the hooks after it and break React's order of hooks.
  const isPlaying = useAppSelector(({ audioPlayback }) => audioPlayback.nowPlaying !== null);
  const hasCall = useOngoingCall(chat) !== null;
  const hasPinned = usePinnedIds(chat).length > 0;
  const hasScheduled = useScheduled(chat).length > 0;
  return isPlaying || hasCall || hasPinned || hasScheduled;
};

function OngoingCall({ chatId, chatType }: ChatRef) {
  const dispatch = useAppDispatch();
  const call = useOngoingCall({ chatId, chatType });
  if (!call) return null;
  // A call that does not tell its media is joined as an audio one.
  const { media = 'audio' } = call;
  const join = () => dispatch(callsActions.joinPreviewOpened({ chatId, chatType, media }));
  return <ActiveCallBar call={call} onJoin={join} />;
}

function PinnedMessages(props: ChatBarsProps) {
  // PinnedMessage is mounted only for a list that isn't empty, since it divides by the list's
  // length.
  const ids = usePinnedIds(props.chat);
  return ids.length ? <PinnedMessage {...props} ids={ids} /> : null;
}

/** Shows one at a time; each tap jumps to it and moves on to the next. */
function PinnedMessage({
  chat,
  list,
  pinnedTaps: [taps, setTaps],
  ids,
}: ChatBarsProps & { ids: readonly number[] }) {
  const { chatId, chatType } = chat;
  const key = chatKey(chatId, chatType);
  const dispatch = useAppDispatch();
  // With three ids, taps 0, 1, 2, 3 give the places 0, 1, 2, 0. The remainder also stays in range
  // when an id is unpinned: after 5 taps it is 2 of three, then 1 of two.
  const index = taps % ids.length;
  const id = ids[index];
  // Undefined when the pinned message is not among the loaded ones; the bar then shows a general
  // word, and the jump still works from the id.
  const message = useAppSelector((state) => selectLoadedChat(key)(state).entities.get(id));
  // While the member is unknown this is false, and no unpin button appears.
  const mayUnpin = useAppSelector(selectChatMember(key))?.canManageStickyMessages === true;

  // Jumps to the message on show and only then counts the tap, which brings up the next one.
  const jump = () => {
    list.current?.jumpTo(id);
    setTaps(taps + 1);
  };
  const unpin = () => void dispatch(setSticky(chatId, chatType, id, false));
  return (
    <PinnedBar
      title={ids.length > 1 ? `Закреплённое ${index + 1} из ${ids.length}` : undefined}
      preview={message ? quotedPreviewText(message) : 'Сообщение'}
      onPress={jump}
      onUnpin={mayUnpin ? unpin : undefined}
    />
  );
}

function ScheduledMessages({ chatId, chatType }: ChatRef) {
  const scheduled = useScheduled({ chatId, chatType });
  const today = useToday();
  // The title counts all scheduled messages, but the preview shows just the first in the
  // selector's order. An empty list leaves this undefined.
  const [next] = scheduled;
  if (!next) return null;
  const open = () =>
    router.push({ pathname: '/(app)/scheduled', params: { chatId: String(chatId), chatType } });
  // A missing or blank text is filtered out below, so the time then stands alone without a
  // trailing dot.
  const time = formatScheduleAt(next.scheduleDate, today);
  return (
    <PinnedBar
      title={scheduledCountLabel(scheduled.length)}
      preview={[time, next.text?.trim()].filter(Boolean).join(' · ')}
      onPress={open}
    />
  );
}
