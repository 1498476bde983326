/*
 * Puts together the message field, staged media, mentions, recording and the panel that takes the
 * keyboard's place. The text lives in the editor from `useChatText` and the staged media in the
 * store; `facts` joins that media with the editing flags and decides, with the text, what may be
 * sent. The field, the right button, the preview, the long menu and the time picker all send
 * through `useSend`, while recorded takes get `onSend` directly. A single `panel` state holds the
 * emoji or the time picker, and `KeyboardGap` fills in when neither is open.
 */
import { useFocusEffect } from 'expo-router';
import { type Ref, useCallback, useId, useImperativeHandle, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { selectChatUploads } from '@/media/uploads/selectors';
import type { UploadItem } from '@/media/uploads/types';
import type { Mention } from '@/messages/types';
import { onHardwareBack } from '@/platform/hardwareBack';
import { keepFocus } from '@/platform/typing/keepFocus';
import { dismissKeyboard } from '@/platform/typing/keyboard';
import type { ChatKey, ChatRef } from '@/store/chatKey';
import { useAppSelector } from '@/store/hooks';
import { theme } from '@/ui/theme';
import { type CaptureSession, useTakes } from '@/voice/recording/captureSession';

import { AttachButton } from './attachments/AttachButton';
import { ComposerMediaBar } from './attachments/ComposerMediaBar';
import { EmojiPicker } from './emoji/EmojiPicker';
import { useRecentEmoji } from './emoji/useRecentEmoji';
import { InputPill } from './input/InputPill';
import { KeyboardGap } from './KeyboardGap';
import { MentionList } from './mentions/MentionList';
import { Panel } from './Panel';
import { ChatTakes } from './recording/ChatTakes';
import { RecordingHint } from './recording/RecordingHint';
import { TakeOverText } from './recording/TakeOverText';
import { RightButton } from './RightButton';
import { ScheduleTimePicker } from './schedule/ScheduleTimePicker';
import { LengthNotice } from './sending/LengthNotice';
import { sendState, type SendFacts } from './sending/rules';
import { useSend } from './sending/useSend';
import { useSendMenu } from './sending/useSendMenu';
import { insertText } from './text/tools';
import { useChatText } from './text/useChatText';
import type { ComposerHandle, ComposerSend } from './types';

interface ComposerProps {
  ref?: Ref<ComposerHandle>;
  /** The chat whose draft and staged media it holds; none while a message is edited. */
  mediaKey?: ChatKey;
  /** The staged media of the message being edited. */
  editMediaKey?: string;
  /**
   * Serves both what `useSend` sends and the takes recorded in `ChatTakes`.
   */
  onSend: ComposerSend;
  /** Of the screen: what is recorded there. */
  capture: CaptureSession;
  onTyping?: () => void;
  placeholder?: string;
  /** Else only photos can be attached. */
  allowVideo?: boolean;
  allowSilentSend?: boolean;
  /** Given, even empty, while a message is edited. */
  editingText?: string;
  editingMentions?: Mention[];
  editAllowsEmpty?: boolean;
  /** Where people are suggested from. */
  mentionContext?: ChatRef;
  /** There are messages to forward, so nothing need be written. */
  forwarding?: boolean;
  /** Called when the typing pauses, and before a send. */
  onEditTextChange?: (text: string, mentions: Mention[]) => void;
}

/** Their progress changes nothing here. */
const areEquallyFar = (items: readonly UploadItem[], others: readonly UploadItem[]) =>
  items.length === others.length && items.every(({ status }, i) => status === others[i].status);

/** One for each chat: give it the chat's key as its React key. */
export function Composer(props: ComposerProps) {
  const {
    ref,
    mediaKey,
    editMediaKey,
    onSend,
    capture,
    onTyping,
    placeholder = 'Сообщение',
    allowVideo = true,
    allowSilentSend = true,
    editingText,
    editAllowsEmpty = false,
    mentionContext,
    forwarding = false,
  } = props;
  // Makes the field's id differ between composers that are mounted together.
  const id = useId();
  // One value for both panels, so opening one replaces the other.
  const [panel, setPanel] = useState<'emoji' | 'schedule' | null>(null);
  const [isPreviewing, setPreviewing] = useState(false);
  const [recents, remember] = useRecentEmoji();

  const chatText = useChatText(props);
  const { editor } = chatText;
  // The chat's key wins if both are given. With neither, there is no attach button.
  const uploadsKey = mediaKey ?? editMediaKey;
  // The selector is made for one key, so it is kept until the key changes instead of being made
  // anew at each render.
  const selectStaged = useMemo(() => selectChatUploads(uploadsKey), [uploadsKey]);
  // Compared with undefined because an empty text is an edit too: '' gives true, where a plain
  // truth test would give false.
  const isEditing = editingText !== undefined;
  // Without a `mentionContext` this is true as well, so the length notice is there unless the chat
  // is known to be an external resource.
  const isLimited = mentionContext?.chatType !== 'external-resource';
  // `areEquallyFar` skips renders while only the progress moves. Rely on the number and the
  // statuses of `staged` here, not on the progress in its items, which may be old.
  const facts: SendFacts = {
    staged: useAppSelector(selectStaged, areEquallyFar),
    isEditing,
    editAllowsEmpty,
    forwarding,
    isLimited,
  };
  const { send, sendAttached } = useSend(chatText, facts, onSend);
  // An edited message can't be replaced by a recording: without this key `RightButton` is told
  // that it can't record.
  const recordingKey = isEditing ? undefined : mediaKey;

  const closePanel = () => setPanel(null);
  /** While a time is chosen, the text may still be corrected. */
  const closeEmoji = () => setPanel((shown) => (shown === 'emoji' ? null : shown));
  // Brings everything to a stop at once: the keyboard, the panel and a recording under way. The
  // owner reaches it through the ref.
  const rest = () => {
    dismissKeyboard();
    closePanel();
    capture.takes.end('interrupted');
  };
  // There is no dependency list, so the handle is renewed at each render and `rest` is never an
  // old one.
  useImperativeHandle(ref, () => ({ focus: editor.focus, rest }));
  // Not under another screen, which the back key is for.
  useFocusEffect(
    useCallback(() => (panel ? onHardwareBack(() => setPanel(null)) : undefined), [panel]),
  );

  // It would leave a gap under what is looked through.
  const isReviewingNote = useTakes(capture, ({ review }) => review?.kind === 'videoNote');
  // State is set during the render on purpose: React renders again before it draws, so the panel
  // isn't seen under the review. The check of `panel` is what keeps this from going round forever.
  if (isReviewingNote && panel) closePanel();

  const toggleEmoji = () => {
    // Only opening puts the keyboard away. From the time picker this switches straight to the
    // emoji.
    if (panel !== 'emoji') dismissKeyboard();
    setPanel(panel === 'emoji' ? null : 'emoji');
  };
  const insertEmoji = (emoji: string) => {
    insertText(editor, emoji);
    remember(emoji);
    // The emoji goes into the editor without passing through the field, so the typing is reported
    // from here.
    onTyping?.();
  };

  const sendNow = () => {
    // The text is read after the send: if some is still in the editor, the time picker stays open
    // for it.
    send();
    // There is nothing left to choose a time for.
    if (panel === 'schedule' && !editor.get().text) closePanel();
  };
  const showSendMenu = useSendMenu({
    allowSilentSend,
    // The same path as an ordinary send, with one option added, so the same `facts` apply.
    onSendSilently: () => send({ silent: true }),
    // Nothing is sent yet; that waits until a time is confirmed in the picker below.
    onSendLater() {
      dismissKeyboard();
      setPanel('schedule');
    },
  });
  const openSendMenu = () => {
    // The text is read from the editor at the moment of the press, so it needn't have caused a
    // render. An edit has no menu, as it can be neither silent nor scheduled from here.
    if (!isEditing && sendState(editor.get().text, facts).isAllowed) showSendMenu();
  };

  return (
    <View id="zl-composer" {...keepFocus}>
      <ChatTakes capture={capture} chatKey={recordingKey} onSend={onSend} />
      <RecordingHint capture={capture} />
      {/* Under the preview it would only come to go: most that is looked at is sent from there. */}
      <ComposerMediaBar mediaKey={uploadsKey} isHidden={isPreviewing} />
      <View style={styles.content}>
        {!panel && <MentionList editor={editor} chat={mentionContext} onTyping={onTyping} />}
        {isLimited && <LengthNotice editor={editor} isEditing={isEditing} />}
        <View style={styles.row}>
          <TakeOverText capture={capture}>
            {uploadsKey && (
              <AttachButton
                key={uploadsKey}
                mediaKey={uploadsKey}
                editor={editor}
                isEditing={isEditing}
                allowVideo={allowVideo}
                staged={facts.staged.length}
                onPreviewing={setPreviewing}
                onSend={() => {
                  sendAttached();
                  // Unlike in `sendNow`, the picker closes whatever the text is.
                  if (panel === 'schedule') closePanel();
                }}
              />
            )}
            <InputPill
              id={`zl-composer-input-${id}`}
              editor={editor}
              placeholder={placeholder}
              onTyping={onTyping}
              onFocus={closeEmoji}
              onSubmit={sendNow}
              isEmojiOpen={panel === 'emoji'}
              onToggleEmoji={toggleEmoji}
            />
          </TakeOverText>
          <RightButton
            capture={capture}
            canRecord={recordingKey !== undefined}
            editor={editor}
            facts={facts}
            onSend={sendNow}
            onOpenMenu={openSendMenu}
          />
        </View>
      </View>
      {panel ? (
        <Panel capture={capture}>
          {panel === 'emoji' ? (
            <EmojiPicker recents={recents} onSelect={insertEmoji} />
          ) : (
            <ScheduleTimePicker
              onCancel={closePanel}
              onConfirm={(scheduleDate) => {
                // Confirming closes the picker itself, then sends with the chosen date; cancelling
                // only closes it and leaves the text and media alone.
                closePanel();
                send({ scheduleDate });
              }}
            />
          )}
        </Panel>
      ) : (
        <KeyboardGap />
      )}
    </View>
  );
}

/**
 * The row is aligned to its end, so the buttons stay at the bottom while the field grows upwards.
 */
const styles = StyleSheet.create({
  content: { gap: theme.space.sm, padding: theme.space.sm },
  row: { flexDirection: 'row', alignItems: 'flex-end', gap: theme.space.sm },
});
