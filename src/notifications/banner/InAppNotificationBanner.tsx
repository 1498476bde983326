/*
 * Shows the current notice as a card over the screens and opens its chat on a tap. The hook
 * decides what is shown and for how long; the card adds what the store knows about the sender. A
 * tap clears the notice in the store first and then navigates.
 */
import { usePathname } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import Animated, { FadeInUp, FadeOutUp } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { decodeEntities } from '@/messages/decodeEntities';
import { openChatFromAbove } from '@/navigation/openFromAbove';
import { Pressable } from '@/platform/Pressable';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { Icon, Avatar } from '@/ui/controls';
import { inOneLine } from '@/ui/format/shortTexts';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { inAppNotifyActions, type InAppNotice } from './slice';
import { useNoticeCycle } from './useNoticeCycle';

/**
 * The avatar and the icon tile share this size, so the texts begin at the same place beside
 * either.
 */
const PICTURE_SIZE = 40;

/** News from chats that aren't in front, above every screen. */
export function InAppNotificationBanner() {
  const styles = useThemedStyles(createStyles);
  // The card starts 8 below the top inset, and the side insets become padding.
  const { top, left, right } = useSafeAreaInsets();
  // The hook also rings and runs the timer, so a second mounted banner would ring again for the
  // same notice. Its id is the key below: another id makes the old card leave and a new one enter,
  // while a new text under the same id changes in place.
  const notice = useNoticeCycle();
  return (
    // Always there: screen readers announce only what changes within a region that they know.
    <View
      aria-live="polite"
      style={[styles.place, { top: top + 8, paddingLeft: left, paddingRight: right }]}
    >
      {notice && (
        <Animated.View
          key={notice.id}
          entering={FadeInUp.duration(220)}
          exiting={FadeOutUp.duration(180)}
          style={styles.column}
        >
          <NoticeCard notice={notice} />
        </Animated.View>
      )}
    </View>
  );
}

function NoticeCard({ notice }: { notice: InAppNotice }) {
  const styles = useThemedStyles(createStyles);
  const dispatch = useAppDispatch();
  const path = usePathname();
  // A notice without `fromId` has no author here, and its own name and picture are used.
  const author = useAppSelector(({ users }) =>
    notice.fromId === undefined ? undefined : users.entities.get(notice.fromId),
  );
  // An empty name gives way as a missing one does. If the notice has none either, the card shows a
  // general title.
  const name = author?.name || notice.fromName;
  // Decoded first, so that the line is made from the characters the user will see. An empty result
  // leaves the second line out.
  const text = inOneLine(decodeEntities(notice.text));

  const open = () => {
    // Focusing the chat clears a notice only when its key matches, and that comes later. Dismissed
    // here, the card goes at once, whatever the navigation does.
    dispatch(inAppNotifyActions.dismiss());
    openChatFromAbove(path, notice);
  };

  return (
    <Pressable
      role="button"
      onPress={open}
      style={({ pressed }) => [styles.card, pressed && styles.pressed]}
    >
      {notice.icon ? (
        <View style={styles.tile}>
          <Icon name={notice.icon} size={20} color="onAccent" />
        </View>
      ) : (
        <Avatar uri={author?.avatar ?? notice.avatarUrl} name={name} size={PICTURE_SIZE} />
      )}
      <View style={styles.texts}>
        <Text weight="bold" numberOfLines={1}>
          {name || 'Новое сообщение'}
        </Text>
        {text !== '' && (
          <Text variant="preview" muted numberOfLines={1}>
            {text}
          </Text>
        )}
      </View>
    </Pressable>
  );
}

/**
 * `place` spans the width of the screen, but with 'box-none' it takes no touches itself: those
 * beside the card reach the screen beneath. `column` keeps the card from growing wider than the
 * content on large screens.
 */
const createStyles = ({ color, layout, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    place: {
      position: 'absolute',
      start: space.md,
      end: space.md,
      alignItems: 'center',
      zIndex: 1000,
      pointerEvents: 'box-none',
    },
    column: { width: '100%', maxWidth: layout.content },
    card: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.md,
      padding: space.md,
      borderRadius: radius.pill,
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: color.border,
      backgroundColor: color.surface,
      boxShadow: `0 8px 24px -8px ${color.scrimControl}`,
    },
    pressed: { opacity: 0.85 },
    tile: {
      width: PICTURE_SIZE,
      height: PICTURE_SIZE,
      borderRadius: radius.full,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: color.accent,
    },
    texts: { flex: 1, gap: 2 },
  });
