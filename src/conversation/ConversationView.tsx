/*
 * Puts together the screen of one chat and holds the state that its parts share. Writing, message
 * actions, the capture session and the handle of the list are created in one place and handed
 * down, so selecting messages can hide the band, swap the bars and lengthen the list in the same
 * render. Two measurements come back up, the bottom of the header and the height of the band, and
 * decide where the list begins and ends. Both inner components are keyed by chat and start afresh
 * when it changes.
 */
import { useRef, useState } from 'react';

import { BubbleMenu } from '@/bubble/menu/BubbleMenu';
import type { BubbleViews, MessageListHandle } from '@/bubble/types';
import { useCloseOnChatDeleted } from '@/chats/deletion/useCloseOnChatDeleted';
import { quotedPreviewText } from '@/messages/labels';
import type { StoryBack } from '@/navigation/routeParams';
import { chatKey, type ChatRef, type ChatType } from '@/store/chatKey';
import { useCaptureSession } from '@/voice/recording/captureSession';
import { VideoNoteCapture } from '@/voice/recording/videoNote/VideoNoteCapture';

import { SelectionBar } from './actions/SelectionBar';
import { useMessageActions } from './actions/useMessageActions';
import { ChatBars, useHasBars } from './bars/ChatBars';
import { BottomBand } from './BottomBand';
import { ChatFrame } from './ChatFrame';
import { ConversationHeader } from './header/ConversationHeader';
import { useHeaderBottom } from './header/HeaderFrame';
import { MessageArea } from './MessageArea';
import { useOpenChat } from './opening/useOpenChat';
import { useWriting } from './writing/useWriting';

interface ConversationViewProps {
  chatId: number;
  chatType: ChatType;
  /** In the right pane of the wide layout. */
  embedded?: boolean;
  onBack?: () => void;
  storyBack?: StoryBack;
}

/** One for each chat: nothing written or selected in one shows up in the next. */
export function ConversationView(props: ConversationViewProps) {
  const { chatId, chatType, embedded = false } = props;
  const key = chatKey(chatId, chatType);
  useCloseOnChatDeleted(key, embedded);
  // The two are siblings, so their keys must differ; the prefix sees to that.
  return (
    <>
      <OpenChat key={`open ${key}`} chatId={chatId} chatType={chatType} />
      <Conversation key={key} {...props} />
    </>
  );
}

/** On its own, since each message redraws it. */
function OpenChat(chat: ChatRef) {
  useOpenChat(chat);
  return null;
}

function Conversation({
  chatId,
  chatType,
  embedded = false,
  onBack,
  storyBack,
}: ConversationViewProps) {
  const chat = { chatId, chatType };
  const list = useRef<MessageListHandle>(null);
  // The setter is left out on purpose of identity: the same two maps last as long as the chat is
  // open, and filling them redraws nothing.
  const [views] = useState<BubbleViews>(() => ({
    bubbleNodes: new Map(),
    bubbleSnapNodes: new Map(),
  }));
  const [headerBottom, setHeaderHeight] = useHeaderBottom();
  // Stays 0 until messages are first selected, and keeps the last height afterwards; that does no
  // harm, as it is passed on only during a selection.
  const [bandHeight, setBandHeight] = useState(0);
  // The whole pair is kept here because the selection bar takes the place of `ChatBars`, which
  // would lose a state of its own.
  const pinnedTaps = useState(0);
  const writing = useWriting(chat);
  const capture = useCaptureSession(chatKey(chatId, chatType));
  const actions = useMessageActions({ chat, list, views, writing });
  const isSelecting = actions.selectedIds.length > 0;
  // Without anything under the header, the messages scroll through behind it.
  const isBelowHeader = useHasBars(chat) || isSelecting;

  // The header's bottom is used in one of two ways, never both: as `barsTop` it pushes everything
  // below the header, or as `insetOldest` it goes to the list that runs behind it. With both, the
  // room would be left twice.
  return (
    <ChatFrame
      isCovered={actions.menu.open !== null}
      header={
        <ConversationHeader
          chat={chat}
          embedded={embedded}
          onBack={onBack}
          storyBack={storyBack}
          onHeight={setHeaderHeight}
        />
      }
      barsTop={isBelowHeader ? headerBottom : 0}
      bars={
        isSelecting ? (
          <SelectionBar actions={actions} />
        ) : (
          <ChatBars chat={chat} list={list} pinnedTaps={pinnedTaps} />
        )
      }
      above={
        <>
          <VideoNoteCapture capture={capture} onSent={() => writing.composer.current?.focus()} />
          <BubbleMenu menu={actions.menu} textOf={quotedPreviewText} />
        </>
      }
    >
      <MessageArea
        list={list}
        chat={chat}
        actions={actions}
        views={views}
        headerBottom={headerBottom}
        overhang={isSelecting ? bandHeight : 0}
        insetOldest={isBelowHeader ? 0 : headerBottom}
      />
      <BottomBand
        chat={chat}
        writing={writing}
        capture={capture}
        isHidden={isSelecting}
        onHeight={setBandHeight}
      />
    </ChatFrame>
  );
}
