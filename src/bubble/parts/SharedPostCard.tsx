/*
 * Draws a shared story or channel post as a card with a thumbnail beside its kind, author and
 * text. An unavailable post gets a fixed notice instead and can't be pressed. An available one is
 * a button only if the caller passes `onPress`; `BubbleHead` does so for wall posts with a known
 * author id.
 */
import { StyleSheet, View } from 'react-native';

import { captureImageError } from '@/lib/clientLog';
import type { SharedPostInfo } from '@/messages/sharedPost';
import { Picture } from '@/platform/Picture';
import { Pressable } from '@/platform/Pressable';
import { Icon, type IconName } from '@/ui/controls';
import { normalizeImageUri } from '@/ui/format/imageUri';
import { Text } from '@/ui/text';
import { theme, useTheme } from '@/ui/theme';

import { inkOf } from '../ink';
import { nameSeen } from '../nameSeen';

interface SharedPostCardProps {
  post: SharedPostInfo;
  mine: boolean;
  /** As the store knows it. */
  ownAuthorName: string | null;
  onPress?: () => void;
}

/** A story or a channel's post that was shared into the chat. */
export function SharedPostCard({ post, mine, ownAuthorName, onPress }: SharedPostCardProps) {
  const { color } = useTheme();
  const ink = inkOf(mine);
  const card = [styles.card, { backgroundColor: color.chip }];
  // Returns before the post's media and author are read. Hooks have to stay above this line, or
  // their number would differ between renders.
  if (!post.available) {
    const gone = 'История недоступна';
    return (
      <View accessible accessibilityLabel={gone} style={card}>
        <Thumbnail icon="eye-off" />
        <Text variant="caption" color={ink.muted} style={styles.words}>
          {gone}
        </Text>
      </View>
    );
  }

  // Only the first item is shown. An empty list leaves `media` undefined, and the card then has no
  // address to load a picture from.
  const [media] = post.media;
  // The store's name wins over the one sent with the post. If both are blank, the title is the
  // kind alone, without the dot.
  const author = nameSeen(ownAuthorName, post.authorName);
  const kind = post.isWall ? 'История' : 'Пост канала';
  // For a video the thumbnail comes from its `imageUrl`, because `url` is used only for other
  // media.
  const content = (
    <>
      <Thumbnail
        uri={normalizeImageUri(media?.type === 'video' ? media.imageUrl : media?.url)}
        icon="image"
        isVideo={post.isVideo}
      />
      <View style={styles.words}>
        <Text variant="caption" weight="semibold" color={ink.text} numberOfLines={2}>
          {author ? `${kind} · ${author}` : kind}
        </Text>
        {post.text !== '' && (
          <Text variant="caption" color={ink.muted} numberOfLines={2}>
            {post.text}
          </Text>
        )}
      </View>
    </>
  );
  // Without a handler the same content goes into a plain view, with no button role.
  if (!onPress) return <View style={card}>{content}</View>;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={post.isWall ? 'Открыть историю' : 'Открыть пост канала'}
      onPress={onPress}
      style={card}
    >
      {content}
    </Pressable>
  );
}

interface ThumbnailProps {
  uri?: string | null;
  icon: IconName;
  isVideo?: boolean;
}

/**
 * Falls back to the icon when there is no address. The play sign also needs one, so it doesn't
 * appear beside the fallback icon. A picture that fails to load is logged with its address and the
 * reason.
 */
function Thumbnail({ uri, icon, isVideo = false }: ThumbnailProps) {
  const { color } = useTheme();
  return (
    <View style={[styles.thumbnail, { backgroundColor: color.border }]}>
      {uri ? (
        <Picture
          uri={uri}
          onError={(reason) => captureImageError('sharedPost', uri, reason)}
          style={styles.picture}
        />
      ) : (
        <Icon name={icon} size={22} color="textMuted" />
      )}
      {uri && isVideo && <Icon name="play" size={22} color="onMedia" />}
    </View>
  );
}

/**
 * Has to come before the styles, which read both values as the module loads.
 */
const { space, radius } = theme;

/**
 * The picture is positioned absolutely, so it fills the thumbnail without affecting its size, and
 * the play sign stays centred over it. The thumbnail stretches with the words but is at least 84
 * high.
 */
const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    minWidth: 240,
    marginVertical: 2,
    borderRadius: radius.sm,
    overflow: 'hidden',
  },
  thumbnail: {
    width: 68,
    minHeight: 84,
    alignSelf: 'stretch',
    alignItems: 'center',
    justifyContent: 'center',
  },
  picture: { position: 'absolute', width: '100%', height: '100%' },
  words: { flex: 1, gap: 2, paddingHorizontal: space.md, paddingVertical: space.sm },
});
