/*
 * Draws a pressable card with the picture, site name, title and description of a linked page, each
 * left out when it is missing. Text and border colours come from inkOf, so the card suits the
 * bubble it lies in. A press opens the link as written. The picture keeps its own failure state,
 * so a broken image takes away only itself.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { captureImageError } from '@/lib/clientLog';
import { openUrl } from '@/messages/text/openUrl';
import { Picture } from '@/platform/Picture';
import { Pressable } from '@/platform/Pressable';
import { normalizeImageUri } from '@/ui/format/imageUri';
import { LONG_PRESS_DELAY_MS } from '@/ui/longPress';
import { Text } from '@/ui/text';
import { useTheme, useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { inkOf } from '../ink';
import type { PageFacts } from './slice';

interface LinkPreviewCardProps {
  /** As it is written. */
  link: string;
  /**
   * Any fact may be absent: the accessibility label falls back from the title to the site name and
   * then to the link itself.
   */
  preview: PageFacts;
  /**
   * Picks the ink for the texts and the colour of the left border.
   */
  mine: boolean;
  /**
   * Called with the link as written. When it is absent, the card passes on no long-press handler
   * at all.
   */
  onLongPress?: (link: string) => void;
}

/** What the first link of a message leads to. */
export function LinkPreviewCard({ link, preview, mine, onLongPress }: LinkPreviewCardProps) {
  const { color } = useTheme();
  const styles = useThemedStyles(createStyles);
  const { title, description, image, siteName } = preview;
  const ink = inkOf(mine);
  return (
    <Pressable
      role="link"
      accessibilityLabel={title || siteName || link}
      delayLongPress={LONG_PRESS_DELAY_MS}
      onPress={() => openUrl(link)}
      onLongPress={onLongPress && (() => onLongPress(link))}
      // No look of its own while pressed: the picture for the message's menu would show it.
      style={[styles.card, { borderLeftColor: color[ink.accent] }]}
    >
      <PagePicture key={image} address={normalizeImageUri(image)} />
      <View style={styles.texts}>
        {siteName && (
          <Text variant="caption" color={ink.muted} numberOfLines={1}>
            {siteName}
          </Text>
        )}
        {title && (
          <Text variant="preview" weight="semibold" color={ink.text} numberOfLines={2}>
            {title}
          </Text>
        )}
        {description && (
          <Text variant="caption" color={ink.muted} numberOfLines={2}>
            {description}
          </Text>
        )}
      </View>
    </Pressable>
  );
}

/** Takes no place when it can't be loaded. */
function PagePicture({ address }: { address: string | null }) {
  const styles = useThemedStyles(createStyles);
  // Belongs to one image: the card keys this component by the image, so a new one mounts it afresh
  // and gets its own try.
  const [hasFailed, setFailed] = useState(false);
  // A missing address and a failed load end alike, with no empty 140-point box left in the card.
  if (!address || hasFailed) return null;
  return (
    <Picture
      uri={address}
      style={styles.picture}
      onError={(reason) => {
        setFailed(true);
        captureImageError('linkPreview', address, reason);
      }}
    />
  );
}

const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    card: {
      marginVertical: space.xs,
      borderLeftWidth: 3,
      borderRadius: radius.sm,
      overflow: 'hidden',
      backgroundColor: color.overlay,
    },
    picture: { width: '100%', height: 140, backgroundColor: color.overlay },
    texts: { paddingHorizontal: space.sm, paddingVertical: 6, gap: 2 },
  });
