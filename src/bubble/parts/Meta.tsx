/*
 * Writes the time of a message, with a mark for an edited one and a status icon for an own one.
 * `MetaLine` goes into a bubble and `MetaPill` brings its own background; both take their words
 * from `metaText`.
 */
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';

import type { Message } from '@/messages/types';
import { formatMessageTime } from '@/ui/format/time';
import { Text, useTextScaleFactor } from '@/ui/text';
import { theme, useTheme } from '@/ui/theme';

import { StatusIcon } from './StatusIcon';

export const META_SIZE = 11;

/**
 * `metaTail` counts the letters of this string to reserve room for the time. Words added elsewhere
 * in the line would not be counted and could cover the text.
 */
export const metaText = (message: Message, isEdited: boolean) =>
  `${isEdited ? 'изменено ' : ''}${formatMessageTime(message.date)}`;

interface MetaProps {
  message: Message;
  mine: boolean;
  selfChat?: boolean;
  edited?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** When a message was sent, and how far it has come. */
export function MetaLine({ message, mine, selfChat, edited = false, style }: MetaProps) {
  const time = metaText(message, edited);
  // Somebody else's message has no status, so a single text is enough.
  if (!mine) {
    return (
      <Text size={META_SIZE} muted style={[styles.inert, style]}>
        {time}
      </Text>
    );
  }
  return (
    <View style={[styles.row, style]}>
      <Text size={META_SIZE} color="onBubbleMineMuted">
        {time}
      </Text>
      <StatusIcon message={message} selfChat={selfChat} />
    </View>
  );
}

interface MetaPillProps extends MetaProps {
  /** There is no room to grow with the text size. */
  isTight?: boolean;
}

/** The same where there is no bubble under it. */
export function MetaPill(props: MetaPillProps) {
  const { message, mine, selfChat, edited = false, isTight = false, style } = props;
  const { color } = useTheme();
  const factor = useTextScaleFactor();
  // Dividing cancels the app's scale: with a factor of 1.25 the size is 8.8, which the factor
  // brings back to 11. The multiplier of 1 stops the system's font scaling as well. When not
  // tight, spreading `false` adds nothing.
  const fixed = isTight && { size: META_SIZE / factor, maxFontSizeMultiplier: 1 };
  return (
    <View
      style={[
        styles.row,
        styles.pill,
        { backgroundColor: color.scrimControl },
        isTight && styles.tight,
        style,
      ]}
    >
      <Text size={META_SIZE} color="onMedia" {...fixed}>
        {metaText(message, edited)}
      </Text>
      {mine && <StatusIcon message={message} selfChat={selfChat} ground="media" />}
    </View>
  );
}

const { space, radius } = theme;

/**
 * The time can lie over the words of a bubble, so `pointerEvents: 'none'` lets touches through to
 * what is beneath.
 */
const styles = StyleSheet.create({
  inert: { pointerEvents: 'none' },
  row: { flexDirection: 'row', alignItems: 'center', pointerEvents: 'none' },
  pill: { paddingHorizontal: space.sm, paddingVertical: 2, borderRadius: radius.full },
  tight: { paddingHorizontal: 6, paddingVertical: 1 },
});
