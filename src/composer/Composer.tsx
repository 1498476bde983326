import { useFocusEffect } from 'expo-router';
import {
  type ReactNode,
  type Ref,
  useCallback,
  useId,
  useImperativeHandle,
  useMemo,
  useState,
} from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { selectChatUploads } from '@/media/uploads/selectors';
import type { UploadItem } from '@/media/uploads/types';
import type { Mention } from '@/messages/types';
import { onHardwareBack } from '@/platform/hardwareBack';
import { keepFocus } from '@/platform/typing/keepFocus';
import { dismissKeyboard, useKeyboardShift } from '@/platform/typing/keyboard';
import type { ChatKey, ChatRef } from '@/store/chatKey';
import { useAppSelector } from '@/store/hooks';
import { useKeyboardSafeSheet, type ActionSheetButton } from '@/ui/sheet';
import { theme, useThemedStyles, type ThemeTokens } from '@/ui/theme';
import type { CaptureSession } from '@/voice/recording/captureSession';

import { AttachButton } from './attachments/AttachButton';
import { ComposerMediaBar } from './attachments/ComposerMediaBar';
import { EmojiPicker } from './emoji/EmojiPicker';
import { useRecentEmoji } from './emoji/useRecentEmoji';
import { InputPill } from './input/InputPill';
import { KeyboardGap } from './KeyboardGap';
import { MentionList } from './mentions/MentionList';
import { ChatTakes } from './recording/ChatTakes';
import { RecordingHint } from './recording/RecordingHint';
import { TakeOverText } from './recording/TakeOverText';
import { RightButton } from './RightButton';
import { ScheduleTimePicker } from './schedule/ScheduleTimePicker';
import { LengthNotice } from './sending/LengthNotice';
import { sendState, type SendFacts } from './sending/rules';
import { useSend } from './sending/useSend';
import { insertText } from './text/tools';
import { useChatText } from './text/useChatText';
import type { ComposerHandle, ComposerSend } from './types';

export interface ComposerProps {
  ref?: Ref<ComposerHandle>;
  /** The chat whose draft and staged media it holds; none while a message is edited. */
  mediaKey?: ChatKey;
  /** The staged media of the message being edited. */
  editMediaKey?: string;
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
  const styles = useThemedStyles(createStyles);
  const id = useId();
  const showSheet = useKeyboardSafeSheet();
  const [panel, setPanel] = useState<'emoji' | 'schedule' | null>(null);
  const [isPreviewing, setPreviewing] = useState(false);
  const [recents, remember] = useRecentEmoji();

  const chatText = useChatText(props);
  const { editor } = chatText;
  const uploadsKey = mediaKey ?? editMediaKey;
  const selectStaged = useMemo(() => selectChatUploads(uploadsKey), [uploadsKey]);
  const isEditing = editingText !== undefined;
  const isLimited = mentionContext?.chatType !== 'external-resource';
  const facts: SendFacts = {
    staged: useAppSelector(selectStaged, areEquallyFar),
    isEditing,
    editAllowsEmpty,
    forwarding,
    isLimited,
  };
  const { send, sendAttached } = useSend(chatText, facts, onSend);
  const recordingKey = isEditing ? undefined : mediaKey;

  const closePanel = () => setPanel(null);
  /** While a time is chosen, the text may still be corrected. */
  const closeEmoji = () => setPanel((shown) => (shown === 'emoji' ? null : shown));
  const rest = () => {
    dismissKeyboard();
    closePanel();
    capture.takes.end('interrupted');
  };
  useImperativeHandle(ref, () => ({ focus: editor.focus, rest }));
  // Not under another screen, which the back key is for.
  useFocusEffect(
    useCallback(() => (panel ? onHardwareBack(() => setPanel(null)) : undefined), [panel]),
  );

  const toggleEmoji = () => {
    if (panel !== 'emoji') dismissKeyboard();
    setPanel(panel === 'emoji' ? null : 'emoji');
  };
  const insertEmoji = (emoji: string) => {
    insertText(editor, emoji);
    remember(emoji);
    onTyping?.();
  };

  const sendNow = () => {
    send();
    // There is nothing left to choose a time for.
    if (panel === 'schedule' && !editor.get().text) closePanel();
  };
  const openSendMenu = () => {
    if (isEditing || !sendState(editor.get().text, facts).isAllowed) return;
    const sendLater: ActionSheetButton = {
      text: 'Отправить позже',
      icon: 'clock',
      onPress: () => {
        dismissKeyboard();
        setPanel('schedule');
      },
    };
    const sendSilently: ActionSheetButton = {
      text: 'Отправить без звука',
      icon: 'bell-off',
      onPress: () => send({ silent: true }),
    };
    showSheet(undefined, undefined, [
      sendLater,
      ...(allowSilentSend ? [sendSilently] : []),
      { text: 'Отмена', style: 'cancel' },
    ]);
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
        <Panel>
          {panel === 'emoji' ? (
            <EmojiPicker recents={recents} onSelect={insertEmoji} />
          ) : (
            <ScheduleTimePicker
              onCancel={closePanel}
              onConfirm={(scheduleDate) => {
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

/** Shows up behind the keyboard that goes, or both would lift the text for a moment. */
function Panel({ children }: { children: ReactNode }) {
  const styles = useThemedStyles(createStyles);
  const { bottom } = useSafeAreaInsets();
  const { width } = useWindowDimensions();
  const shift = useKeyboardShift();
  const place = useAnimatedStyle(() => ({ marginBottom: shift.get() }));
  // Beside the column there is room on a tablet, where the edges would show.
  const isCard = width > theme.layout.content;
  return (
    <Animated.View style={place}>
      {isCard ? (
        <View style={[styles.panel, styles.card, { marginBottom: theme.space.sm + bottom }]}>
          {children}
        </View>
      ) : (
        <View style={[styles.panel, { paddingBottom: bottom }]}>{children}</View>
      )}
    </Animated.View>
  );
}

const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    content: { gap: space.sm, padding: space.sm },
    row: { flexDirection: 'row', alignItems: 'flex-end', gap: space.sm },
    panel: { backgroundColor: color.surface },
    card: { marginHorizontal: space.sm, borderRadius: radius.pill, overflow: 'hidden' },
  });
