/*
 * Shows a call that goes on in a chat before the user joins it: its people, the user's own camera
 * picture and the switches for microphone and camera. All choices live in the store's preview, so
 * the hint, the switches and the self view follow the same two flags. Joining dispatches
 * joinPreviewedCall without arguments, and leaving dispatches joinPreviewClosed. The preview also
 * closes by itself when the call is over. CallSelfView reports through onHoldingChange whether it
 * has the camera, and the owner passes that on to whoever needs it next.
 */
import { StatusBar } from 'expo-status-bar';
import { useEffect, useMemo } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { shallowEqual } from 'react-redux';

import { selectChatFace } from '@/chats/chatFace';
import { Pressable } from '@/platform/Pressable';
import { dismissKeyboard } from '@/platform/typing/keyboard';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { Avatar } from '@/ui/controls';
import { useJustOpened } from '@/ui/layout/JustOpened';
import { useMakingWay } from '@/ui/makingWay';
import { Text, useTextSize } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { useCoversScreen } from './callCover';
import { CallGround } from './CallGround';
import { CallSelfView } from './CallSelfView';
import { joinPreviewedCall } from '../control/startCall';
import { selectActiveCallBar } from '../selectors';
import { callsActions } from '../slice';
import { RoundToggle } from '../stage/controls/RoundToggle';
import type { CallPeer, JoinPreview } from '../types';

interface CallJoinPreviewProps {
  preview: JoinPreview;
  /**
   * Handed through to CallSelfView, which calls it with true once it has the camera and with false
   * when it lets go.
   */
  onHoldingChange: (isHolding: boolean) => void;
}

const LABEL_SIZE = 16;
/** With larger letters a small phone has no room for two buttons in a row. */
const LARGEST_LABEL = 17;

/**
 * Further people are summed up in a badge, so that a big group doesn't fill the stage with
 * avatars.
 */
const JOIN_PREVIEW_FACES_MAX = 5;
const FACE_SIZE = 44;

const hintOf = ({ micOn, camOn }: JoinPreview) => {
  if (camOn) {
    return micOn ? 'Вы войдёте с микрофоном и камерой' : 'Вы войдёте с камерой, микрофон выключен';
  }
  return micOn ? 'Вы войдёте с включённым микрофоном' : 'Вы войдёте без микрофона и камеры';
};

/** Before the user joins a call that goes on in a chat: who is there, and how they are going to appear. */
export function CallJoinPreview({ preview, onHoldingChange }: CallJoinPreviewProps) {
  const { chatId, chatType, camOn } = preview;
  const styles = useThemedStyles(createStyles);
  const dispatch = useAppDispatch();
  const { top, bottom, left, right } = useSafeAreaInsets();
  // selectActiveCallBar makes a selector for one chat. It is kept between renders, so that the
  // same function stays in use until the chat changes.
  const call = useAppSelector(
    useMemo(() => selectActiveCallBar(chatId, chatType), [chatId, chatType]),
  );
  // Compared field by field: an equal face in a new object causes no render.
  const chat = useAppSelector((state) => selectChatFace(state, preview), shallowEqual);
  // With || an empty title falls back as well, which ?? would let through.
  const title = chat.title || (chatType === 'group' ? 'Групповой звонок' : 'Звонок');
  const people = call?.people ?? [];
  const isOffline = !useAppSelector(selectIsConnected);

  // Leaves without joining. The cancel button uses it, and the two hooks below get it, too.
  const close = () => dispatch(callsActions.joinPreviewClosed());
  useCoversScreen(true, close);
  useMakingWay(close);
  useEffect(dismissKeyboard, []);
  // Strictly null: an undefined call would leave the preview open, without faces and with 'Идёт
  // звонок' in place of a number.
  const isOver = call === null;
  // In an effect, since the store mustn't be changed while rendering. It dispatches by itself
  // instead of calling close, which is a new function at each render and would make the effect run
  // each time.
  useEffect(() => {
    if (isOver) dispatch(callsActions.joinPreviewClosed());
  }, [isOver, dispatch]);

  return (
    <View role="dialog" aria-modal aria-label={title} style={styles.root} {...useJustOpened()}>
      <StatusBar style="light" />
      <CallGround avatar={chat.avatar} />
      <View
        style={[
          styles.column,
          {
            paddingTop: top + 16,
            paddingBottom: bottom + 24,
            paddingLeft: left + 24,
            paddingRight: right + 24,
          },
        ]}
      >
        <View style={styles.head}>
          <Text variant="h" weight="bold" color="onAccent" numberOfLines={1}>
            {title}
          </Text>
          <Text variant="preview" color="onAccentMuted" numberOfLines={1}>
            {people.length ? `В звонке ${people.length}` : 'Идёт звонок'}
          </Text>
        </View>
        <View style={styles.stage}>
          <ScrollView contentContainerStyle={styles.faces}>
            <Faces people={people} />
          </ScrollView>
          {camOn && <CallSelfView active onHoldingChange={onHoldingChange} />}
        </View>
        <Text variant="preview" color="onAccentMuted" style={styles.hint}>
          {hintOf(preview)}
        </Text>
        <Toggles preview={preview} />
        <View style={styles.buttons}>
          <Choice label="Отмена" onPress={close} />
          <Choice
            label="Присоединиться"
            isMain
            disabled={isOffline}
            onPress={() => void dispatch(joinPreviewedCall())}
          />
        </View>
      </View>
    </View>
  );
}

/** How the user is going to appear. */
function Toggles({ preview: { micOn, camOn } }: { preview: JoinPreview }) {
  const styles = useThemedStyles(createStyles);
  const dispatch = useAppDispatch();
  // Changes only the flags of the preview. The camera follows from there: with camOn the self view
  // is mounted over the faces, without it the view is unmounted and gives the camera back.
  const toggle = (what: 'mic' | 'cam') => dispatch(callsActions.joinPreviewToggled({ what }));
  return (
    <View style={styles.toggles}>
      <RoundToggle
        icon={micOn ? 'mic' : 'mic-off'}
        label={micOn ? 'Микрофон включён' : 'Микрофон выключен'}
        active={micOn}
        onPress={() => toggle('mic')}
      />
      <RoundToggle
        icon={camOn ? 'video' : 'video-off'}
        label={camOn ? 'Камера включена' : 'Камера выключена'}
        active={camOn}
        onPress={() => toggle('cam')}
      />
    </View>
  );
}

function Faces({ people }: { people: CallPeer[] }) {
  const styles = useThemedStyles(createStyles);
  // Seven people give five faces and '+2'. With five the rest is 0, with three it is -2, and in
  // both cases there is no badge.
  const rest = people.length - JOIN_PREVIEW_FACES_MAX;
  return (
    <>
      {people.slice(0, JOIN_PREVIEW_FACES_MAX).map(({ userId, name, avatar }) => (
        <Avatar key={userId} uri={avatar} name={name} size={FACE_SIZE} onAccent />
      ))}
      {rest > 0 && (
        <View style={styles.rest}>
          <Text size={15} weight="semibold" color="onAccent" maxFontSizeMultiplier={1}>
            {`+${rest}`}
          </Text>
        </View>
      )}
    </>
  );
}

interface ChoiceProps {
  label: string;
  isMain?: boolean;
  disabled?: boolean;
  onPress: () => void;
}

function Choice({ label, isMain = false, disabled = false, onPress }: ChoiceProps) {
  // The user's text size. Dividing by it caps the label: at 1 it is min(16, 17) = 16, at 1.25 it
  // is 17 / 1.25 = 13.6, which enlarged by 1.25 makes 17 again. The system's own enlargement is
  // kept out by maxFontSizeMultiplier.
  const { factor } = useTextSize();
  const styles = useThemedStyles(createStyles);
  return (
    <Pressable
      role="button"
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [
        styles.choice,
        isMain && styles.mainChoice,
        (pressed || disabled) && styles.dimmed,
      ]}
    >
      <Text
        size={Math.min(LABEL_SIZE, LARGEST_LABEL / factor)}
        maxFontSizeMultiplier={1}
        weight={isMain ? 'bold' : 'medium'}
        color="onAccent"
        numberOfLines={1}
        // On a narrow phone the longer one just fits, as long as its letters aren't enlarged.
        adjustsFontSizeToFit
      >
        {label}
      </Text>
    </Pressable>
  );
}

/**
 * The root has the same zIndex as the layer with which CallOverlay catches stray presses; it is
 * rendered after that layer and therefore lies above it and can be pressed. The stage clips what
 * it holds: the camera picture fills it absolutely and gets its round corners only that way.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    root: { ...StyleSheet.absoluteFill, zIndex: 1000, elevation: 1000 },
    column: { flex: 1, width: '100%', maxWidth: 640, alignSelf: 'center', gap: space.lg },
    head: { alignItems: 'center', gap: 2 },
    stage: {
      flex: 1,
      overflow: 'hidden',
      borderRadius: 28,
      backgroundColor: color.onAccentSoft,
    },
    faces: {
      flexGrow: 1,
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      alignContent: 'center',
      justifyContent: 'center',
      gap: space.md,
      padding: space.lg,
    },
    rest: {
      width: FACE_SIZE,
      height: FACE_SIZE,
      borderRadius: FACE_SIZE / 2,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: color.onAccentSoft,
    },
    hint: { textAlign: 'center' },
    toggles: { flexDirection: 'row', justifyContent: 'center', gap: space.lg },
    buttons: { flexDirection: 'row', gap: space.md },
    choice: {
      flex: 1,
      minHeight: 52,
      alignItems: 'center',
      justifyContent: 'center',
      paddingHorizontal: space.xs,
      borderRadius: radius.full,
      backgroundColor: color.onAccentSoft,
    },
    mainChoice: { backgroundColor: color.callAccept },
    dimmed: { opacity: 0.7 },
  });
