/*
 * Draws a call as a line inside a chat and starts a new one when pressed. The direction, worked
 * out from the two user ids, and the outcome together choose the icon and the texts, through the
 * same helpers as the rows of the call history. The colours depend on whose bubble the line lies
 * in.
 */
import { StyleSheet, View } from 'react-native';

import type { CallAttachment } from '@/messages/types';
import { Pressable } from '@/platform/Pressable';
import { useAppDispatch } from '@/store/hooks';
import { Icon } from '@/ui/controls';
import { Text } from '@/ui/text';
import { theme, useTheme } from '@/ui/theme';

import { callDirection, callGlyph, callLabel, callTitle } from './labels';
import { startCall } from '../control/startCall';

interface MessageCallProps {
  attachment: CallAttachment;
  peerUserId: number;
  chatType: 'user' | 'group';
  /**
   * Taken as the caller: compared with myId, it gives the direction of the call.
   */
  authorId: number;
  myId: number;
  /**
   * Chooses colours only; the direction doesn't depend on it.
   */
  mine: boolean;
  onLongPress?: () => void;
}

/** The line that a call leaves in its chat. A press calls back. */
export function MessageCall(props: MessageCallProps) {
  const { attachment, peerUserId, chatType, mine } = props;
  const { media, outcome } = attachment;
  const dispatch = useAppDispatch();
  const { color } = useTheme();
  const direction = callDirection(props.myId, props.authorId);
  const { icon, missed } = callGlyph(outcome, direction);
  const title = callTitle(media, direction);
  const label = callLabel(attachment, direction);
  const accent = mine ? 'bubbleMineAccent' : 'accent';
  // A missed call outranks the bubble's accent, for the badge's border and icon alike. The phone
  // or camera at the end keeps the accent, as it stands for calling back.
  const mark = missed ? 'danger' : accent;
  // The whole line is one button, so its label joins the title, the outcome and what a press does.
  return (
    <Pressable
      role="button"
      accessibilityLabel={`${title}. ${label}. Перезвонить`}
      onPress={() => void dispatch(startCall(peerUserId, media, chatType))}
      onLongPress={props.onLongPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <View style={[styles.badge, { borderColor: color[mark] }]}>
        <Icon name={icon} size={18} color={mark} />
      </View>
      <View style={styles.texts}>
        <Text weight="medium" color={mine ? 'onBubbleMine' : 'ink'}>
          {title}
        </Text>
        <Text variant="caption" color={mine ? 'onBubbleMineMuted' : 'textMuted'}>
          {label}
        </Text>
      </View>
      <Icon name={media === 'video' ? 'video' : 'phone'} size={20} color={accent} />
    </Pressable>
  );
}

/**
 * The badge's radius is half of its 36 px side, which makes it a circle.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.space.md,
    minWidth: 200,
    paddingVertical: theme.space.xs,
  },
  pressed: { opacity: 0.6 },
  badge: {
    width: 36,
    height: 36,
    borderRadius: 18,
    borderWidth: 1.5,
    alignItems: 'center',
    justifyContent: 'center',
  },
  texts: { flexShrink: 1, flexGrow: 1 },
});
