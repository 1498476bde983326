/*
 * Draws one chat as a pressable row: a picture, a line with the title, its marks and the time, and
 * a line with the last words or whoever is typing. Most of it comes from the `row` prop. Calls,
 * typing and presence are read from the store inside the row, so a change in them redraws it even
 * though `memo` sees the same props. Text line heights are derived from the type scale and shared
 * between rows through a cache.
 */
import { memo, use, useMemo, type ReactNode } from 'react';
import { StyleSheet, View, type StyleProp, type TextStyle, type ViewStyle } from 'react-native';

import type { ChatListRow } from '@/chats/selectors/chatRow';
import { selectTypingLabel } from '@/chats/typing/selectors';
import { PlainView } from '@/platform/PlainView';
import { Pressable } from '@/platform/Pressable';
import { useAppSelector } from '@/store/hooks';
import { Avatar, Badge, Icon, OnlineDot } from '@/ui/controls';
import { inOneLine } from '@/ui/format/shortTexts';
import { formatChatTime } from '@/ui/format/time';
import { Text, useTypeScale } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { ChatAvatar } from '../ChatAvatar';
import { PinIcon } from './PinIcon';
import { TodayContext } from './today';

interface ChatListItemProps {
  row: ChatListRow;
  /**
   * Lies over the row's own style but under the pressed one, so a background given here yields
   * while the row is pressed.
   */
  style?: StyleProp<ViewStyle>;
  onPress: () => void;
  onLongPress?: () => void;
}

/** A chat as a row of a list: the chat list itself, and where a message can be forwarded to. */
export const ChatListItem = memo(function ChatListItem({
  row,
  style,
  onPress,
  onLongPress,
}: ChatListItemProps) {
  const styles = useThemedStyles(createStyles);
  // The font sizes of the two lines, from which `lineOf` derives their fixed line heights.
  const { title, preview } = useTypeScale();
  // Reduced to a boolean, so the row is drawn again when a call appears or ends, but not when the
  // details of the call change.
  const hasCall = useAppSelector(({ calls }) => !!calls.activeByChat[row.key]);
  const typing = useTypingLabel(row);
  // The value itself is never shown. It is the key of `Time`, so a new one mounts that text afresh
  // and the date is formatted again, although nothing in `row` has changed. Context also gets past
  // `memo`.
  const today = use(TodayContext);

  return (
    <Pressable
      role="button"
      onPress={onPress}
      onLongPress={onLongPress}
      style={({ pressed }) => [styles.row, style, pressed && styles.pressed]}
    >
      <Picture row={row} />
      <PlainView style={styles.text}>
        <PlainView style={styles.line}>
          <Text variant="title" numberOfLines={1} style={[styles.stretch, lineOf(title)]}>
            {row.title}
          </Text>
          {row.pinned && <PinIcon size={16} />}
          {hasCall && <Icon name="phone-call" size={14} color="callAccept" />}
          {row.muted && <Icon name="bell-off" size={14} color="textMuted" />}
          <Time key={today} row={row} />
        </PlainView>
        <PlainView style={[styles.line, styles.bottomLine]}>
          {row.previewAuthor && !row.draftText && !typing && (
            <Avatar uri={row.previewAuthor.avatar} name={row.previewAuthor.name} size={16} />
          )}
          <Text variant="preview" muted numberOfLines={1} style={[styles.stretch, lineOf(preview)]}>
            {typing ? (
              <Text variant="preview" color="accent">
                {typing}
              </Text>
            ) : (
              lastWords(row)
            )}
          </Text>
          {row.hasMentions && (
            <View role="img" accessibilityLabel="есть упоминание" style={styles.mention}>
              <Text variant="caption" weight="medium" color="onAccent">
                @
              </Text>
            </View>
          )}
          {row.unreadCount > 0 && <Badge count={row.unreadCount} />}
        </PlainView>
      </PlainView>
    </Pressable>
  );
});

/** Keeps its height in a browser, too. */
const NO_TEXT = '\u00A0';

/**
 * A draft goes before the last message, and its author isn't named then. Without a draft, the
 * preview "Hi" by Ann becomes "Ann: Hi", and without an author just "Hi". The caller asks for
 * these words only while nobody is typing.
 */
const lastWords = ({ draftText, previewAuthor, preview }: ChatListRow): ReactNode => {
  // An empty preview becomes a no-break space, so that the line is never without a character.
  const words = inOneLine(preview) || NO_TEXT;
  if (draftText) {
    return (
      <>
        <Text variant="preview" color="danger">
          {'Черновик: '}
        </Text>
        {inOneLine(draftText)}
      </>
    );
  }
  if (!previewAuthor) return words;
  return (
    <>
      <Text variant="preview">{previewAuthor.name}: </Text>
      {words}
    </>
  );
};

function Picture({ row }: { row: ChatListRow }) {
  // The saved chat may have the type `user` as well, but it stands for nobody who could be online.
  const isPerson = row.chatType === 'user' && !row.saved;
  // Hooks must run in the same order each time, so this one comes before the early return. For a
  // chat that isn't a person it yields a constant `false`, and changes of presence don't redraw
  // the picture.
  const online = useAppSelector(({ presence }) => isPerson && !!presence.online.get(row.chatId));
  const picture = (
    <ChatAvatar
      chatType={row.chatType}
      title={row.title}
      avatar={row.avatar}
      saved={row.saved}
      size={PICTURE}
    />
  );
  // Only a person's picture needs the extra view, which holds the dot over it.
  if (!isPerson) return picture;
  return (
    <PlainView>
      {picture}
      {online && <OnlineDot />}
    </PlainView>
  );
}

function Time({ row }: { row: ChatListRow }) {
  return (
    <Text variant="caption" color={row.unreadCount > 0 ? 'accentBlue' : 'textMuted'}>
      {formatChatTime(row.previewDate)}
    </Text>
  );
}

/**
 * `selectTypingLabel` makes a selector for one chat. It is kept while the key and `isGroup` stay
 * the same, so that the store hook doesn't get a new function with each render.
 */
const useTypingLabel = ({ key, isGroup }: ChatListRow) =>
  useAppSelector(useMemo(() => selectTypingLabel(key, isGroup), [key, isGroup]));

/**
 * Shared by all rows and keyed by font size. It gets one entry for each size in use, and rows with
 * the same size get the very same style object.
 */
const lines = new Map<number, TextStyle>();

/** Every row is as high as the next one, whatever letters and emoji its texts hold. */
const lineOf = (fontSize: number) => {
  let line = lines.get(fontSize);
  if (!line) {
    // A size of 16 gives a line of 20, and 15 gives 18.75, rounded to 19.
    line = StyleSheet.create({ line: { lineHeight: Math.round(fontSize * 1.25) } }).line;
    lines.set(fontSize, line);
  }
  return line;
};

const PICTURE = 40;

/**
 * The border belongs to the text column, so it begins beside the picture and not under it. The end
 * padding is in that column too, which lets the border run to the row's end.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: space.md, paddingStart: space.lg },
    pressed: { backgroundColor: color.overlay },
    text: {
      flex: 1,
      gap: 3,
      paddingVertical: 10,
      paddingEnd: space.lg,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: color.border,
    },
    line: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    // As high as a badge, so that the row keeps its height when one comes.
    bottomLine: { minHeight: 20 },
    stretch: { flex: 1 },
    mention: {
      minWidth: 20,
      height: 20,
      // The sign hangs below the line.
      paddingBottom: 2,
      borderRadius: radius.full,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: color.accent,
    },
  });
