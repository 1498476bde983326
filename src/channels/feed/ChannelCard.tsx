/*
 * Draws a card with a channel's avatar, title and subscriber line, and opens the channel's info
 * when pressed. What it shows comes from useChannelFace and its label from INFO_LABEL, both shared
 * with FeedHeader, so a change there reaches this card too. The parent supplies the place, and the
 * card stays away while that holds no channel.
 */
import { StyleSheet } from 'react-native';

import { useOpenChannelInfo } from '@/navigation/openFunctions';
import { Pressable } from '@/platform/Pressable';
import { Avatar } from '@/ui/controls';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import type { ChannelPlace } from '../useChannel';
import { INFO_LABEL, useChannelFace } from './FeedHeader';

interface ChannelCardProps {
  channelId: number;
  place: ChannelPlace;
}

/** Stands where the channel begins. */
export function ChannelCard({ channelId, place }: ChannelCardProps) {
  const styles = useThemedStyles(createStyles);
  const { title, avatar, subscribers } = useChannelFace(channelId, place);
  const openInfo = useOpenChannelInfo();
  // Has to come after the hooks: the channel may turn up on a later render, and React needs the
  // same hooks in the same order each time.
  if (!place.channel) return null;
  return (
    <Pressable
      role="button"
      accessibilityLabel={INFO_LABEL}
      onPress={() => openInfo(channelId)}
      style={({ pressed }) => [styles.card, pressed && styles.pressed]}
    >
      <Avatar uri={avatar} name={title} size={72} />
      <Text variant="title" weight="bold" style={styles.title}>
        {title}
      </Text>
      {subscribers && (
        <Text variant="caption" muted>
          {subscribers}
        </Text>
      )}
    </Pressable>
  );
}

/**
 * maxWidth keeps the card narrow on wide screens, where alignSelf centres it instead of letting it
 * stretch.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    card: {
      alignSelf: 'center',
      alignItems: 'center',
      gap: space.xs,
      maxWidth: 360,
      marginVertical: space.md,
      marginHorizontal: space.md,
      paddingVertical: space.lg,
      paddingHorizontal: space.xl,
      borderRadius: radius.md,
      backgroundColor: color.surface,
    },
    title: { marginTop: space.xs, textAlign: 'center' },
    pressed: { opacity: 0.6 },
  });
