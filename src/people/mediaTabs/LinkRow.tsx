/*
 * Shows one link from a chat as a row with a picture, a title, the address and the time of the
 * message. The row asks for a preview of the page itself and reads the result from the store by
 * the address. Until a preview is there, or if none comes, the host stands in for the title and an
 * icon for the picture, so the row can be used at once.
 */
import { memo, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';

import { fetchUnfurl } from '@/bubble/linkPreview/requests';
import { MediaPicture } from '@/media/MediaPicture';
import { decodeEntities } from '@/messages/decodeEntities';
import { openUrl } from '@/messages/text/openUrl';
import type { Message } from '@/messages/types';
import { Pressable } from '@/platform/Pressable';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { Icon } from '@/ui/controls';
import { normalizeImageUri } from '@/ui/format/imageUri';
import { formatMessageTime } from '@/ui/format/time';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { ListItem, type ListItemProps } from './ListItem';
import { linkDisplayHost } from './messageLink';

/**
 * The children are left out because the row makes its own; the other props of ListItem are passed
 * on untouched.
 */
interface LinkRowProps extends Omit<ListItemProps, 'children'> {
  message: Message;
  url: string;
}

export const LinkRow = memo(function LinkRow({ message, url, ...place }: LinkRowProps) {
  const styles = useThemedStyles(createStyles);
  const dispatch = useAppDispatch();
  // Only the entry of this address is selected, so previews of other links don't draw this row
  // again.
  const entry = useAppSelector(({ unfurl }) => unfurl.byUrl[url]);
  // The void keeps the result of dispatch from being returned to React, which would take it for a
  // cleanup function.
  useEffect(() => void dispatch(fetchUnfurl(url)), [dispatch, url]);

  // An entry with any other status counts as no preview.
  const page = entry?.status === 'done' ? entry.preview : null;
  const host = linkDisplayHost(url);
  // Titles may hold HTML entities: "A &amp; B" is shown as "A & B". A missing or empty title gives
  // way to the host.
  const title = page?.title ? decodeEntities(page.title) : host;
  const time = formatMessageTime(message.date);
  return (
    <ListItem {...place}>
      <Pressable
        role="link"
        accessibilityLabel={title}
        onPress={() => openUrl(url)}
        style={({ pressed }) => [styles.row, pressed && styles.pressed]}
      >
        <View style={styles.thumb}>
          {normalizeImageUri(page?.image) ? (
            <MediaPicture uri={page?.image} surface="preview" style={styles.picture} />
          ) : (
            <Icon name="link" size={22} color="textMuted" />
          )}
        </View>
        <View style={styles.texts}>
          <Text weight="semibold" numberOfLines={2}>
            {title}
          </Text>
          <Text variant="caption" color="accent" numberOfLines={1}>
            {url}
          </Text>
          <Text variant="caption" muted numberOfLines={1}>
            {[host, time].filter(Boolean).join(' · ')}
          </Text>
        </View>
      </Pressable>
    </ListItem>
  );
});

/**
 * The icon and the picture share one square, so the texts beside it don't move sideways when the
 * picture arrives.
 */
const THUMB = 54;

const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: space.md },
    pressed: { opacity: 0.6 },
    thumb: {
      width: THUMB,
      height: THUMB,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radius.md,
      overflow: 'hidden',
      backgroundColor: color.chip,
    },
    picture: { width: '100%', height: '100%' },
    texts: { flex: 1, gap: 2 },
  });
