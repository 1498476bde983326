/*
 * Draws one post of a channel: its media, text, voice or video clip, time, reactions and the line
 * that leads to its comments. The card holds no state; double taps, long presses and reactions are
 * handed to the actions it is given, along with the post. For the menu it first measures its own
 * frame, so that the menu can be opened around the card. PostCard is wrapped in memo, which saves
 * work only as long as the caller passes the same actions and callbacks from render to render.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';

import { bubbleContent } from '@/bubble/bubbleContent';
import { BubbleFrame } from '@/bubble/BubbleFrame';
import { inkOf } from '@/bubble/ink';
import { VideoNote, VoiceMessage } from '@/bubble/parts/Clips';
import { ReactionChips } from '@/bubble/parts/ReactionChips';
import { StatusIcon } from '@/bubble/parts/StatusIcon';
import { useMessageMedia } from '@/bubble/parts/useMessageMedia';
import { DoubleTapLike } from '@/bubble/touch/DoubleTapLike';
import type { Rect } from '@/lib/geometry';
import { MediaGrid } from '@/media/grid/MediaGrid';
import { canAddReaction, canReactTo } from '@/messages/reactions/available';
import { ownReactions } from '@/messages/reactions/given';
import { isPersisted } from '@/messages/rights';
import { MessageText } from '@/messages/text/MessageText';
import type { Message } from '@/messages/types';
import { measureView } from '@/platform/measureView';
import { Pressable } from '@/platform/Pressable';
import { dismissKeyboard } from '@/platform/typing/keyboard';
import { selectMyUserId } from '@/session/selectors';
import type { ChatKey } from '@/store/chatKey';
import { useAppSelector } from '@/store/hooks';
import { Icon } from '@/ui/controls';
import { formatChatTime } from '@/ui/format/time';
import { LONG_PRESS_DELAY_MS } from '@/ui/longPress';
import { Text, useTypeScale } from '@/ui/text';
import { useTheme, useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { selectPostCommentCount } from '../selectors';
import { PostHighlight } from './PostHighlight';
import { POST_LINE_GAP, POST_MEDIA_BOUNDS } from './postLooks';
import type { PostCardActions } from './usePostActions';

interface PostCardProps {
  post: Message;
  chatKey: ChatKey;
  /**
   * The full width of the frame, hairlines included; PostMedia takes them off for the grid.
   */
  cardWidth: number;
  /** The reader was just brought here. */
  isHighlighted?: boolean;
  onHighlightDone?: () => void;
  /**
   * When false, the line under the post remains but only says that comments are off.
   */
  commentsOn: boolean;
  /** Its menu is open. */
  active?: boolean;
  /**
   * Besides the handlers it carries views, where the card's mounted view is looked up by the
   * post's id.
   */
  actions: PostCardActions;
}

/** One post of a channel's feed. */
export const PostCard = memo(function PostCard(props: PostCardProps) {
  const { post, chatKey, cardWidth, actions } = props;
  const styles = useThemedStyles(createStyles);
  const ownId = useAppSelector(selectMyUserId);
  // When this is false the reactions stay visible, but neither the chips nor a double tap do
  // anything.
  const canReact = isPersisted(post) && canReactTo(post, ownId);
  const ownKeys = ownReactions(post);
  const isLoved = ownKeys.includes('love');
  const content = bubbleContent(post, chatKey);

  // Opens the menu of the post, or of a link in it when the long press landed on one.
  const openMenu = (link?: string) => {
    // With a rectangle the menu opens around the card; without one the plain long-press action
    // takes over, so a press isn't lost.
    const open = (card?: Rect) =>
      card ? actions.openFocusMenu(post, card, link) : actions.onLongPressMessage(post, link);
    const view = actions.views.bubbleNodes.get(post.id);
    if (!view) return open();
    // A view that isn't laid out may measure as empty: 360 by 0, for example, counts as no
    // rectangle at all.
    measureView(view, (card) => open(card.width > 0 && card.height > 0 ? card : undefined));
  };
  // What the media, the voice message and the video note have in common. openMenu is wrapped so
  // that nothing a clip passes to it, such as a press event, is taken for a link.
  const clip = { message: post, mine: false, chatKey, content, openMenu: () => openMenu() };

  // A post that is loved already keeps its double tap even if canAddReaction refuses one more,
  // because no further reaction is needed there. The burst is asked for only when 'love' is new.
  return (
    <DoubleTapLike
      enabled={canReact && (isLoved || canAddReaction(ownKeys))}
      burst={!isLoved}
      onDoubleTap={() => actions.onLike(post)}
      onPress={dismissKeyboard}
      onLongPress={() => openMenu()}
      delayLongPress={LONG_PRESS_DELAY_MS}
      role="article"
      android_disableSound
      style={styles.row}
    >
      <BubbleFrame
        message={post}
        mine={false}
        active={props.active}
        views={actions.views}
        look="flush"
        width={cardWidth}
        style={styles.card}
      >
        {content.media.length > 0 && <PostMedia {...clip} cardWidth={cardWidth} />}
        <View style={styles.words}>
          <PostText post={post} text={content.text} onLongPress={openMenu} />
          <VoiceMessage {...clip} />
          <VideoNote {...clip} />
          <View style={styles.caption}>
            <Text variant="caption" muted>
              {formatChatTime(post.date) + (post.updatedAt ? ' · ред.' : '')}
            </Text>
            <StatusIcon message={post} selfChat ground="card" />
          </View>
          <ReactionChips
            reactions={post.reactions}
            order={post.reactionsOrder}
            userReactions={ownKeys}
            onPress={canReact ? (reaction) => actions.onReact(post, reaction) : undefined}
            onLongPress={
              canReact ? (reaction) => actions.onOpenReactions(post, reaction) : undefined
            }
          />
        </View>
        {isPersisted(post) && <CommentsLine {...props} />}
        {props.isHighlighted && <PostHighlight onDone={() => props.onHighlightDone?.()} />}
      </BubbleFrame>
    </DoubleTapLike>
  );
});

interface PostMediaProps {
  message: Message;
  chatKey: ChatKey;
  content: ReturnType<typeof bubbleContent>;
  openMenu: () => void;
  cardWidth: number;
}

/**
 * Here "post" is not the message but the remaining props, with message, chatKey and openMenu, in
 * the shape that useMessageMedia takes.
 */
function PostMedia({ content, cardWidth, ...post }: PostMediaProps) {
  const { color } = useTheme();
  // Takes off the hairline on both sides and rounds down, so the grid can't be wider than the
  // inside of the frame: 360 with hairlines of 0.5 gives 359.
  const width = Math.floor(cardWidth - 2 * StyleSheet.hairlineWidth);
  const grid = useMessageMedia(post, content.media, width, POST_MEDIA_BOUNDS);
  return (
    <View style={{ alignItems: 'center', backgroundColor: color.chip }}>
      <MediaGrid {...grid} flush />
    </View>
  );
}

/**
 * Every post is drawn as somebody else's, even for its author, so the ink doesn't depend on the
 * post and can be looked up once. It is the name of a theme colour: Icon and Text take it as such,
 * while the links need color[accent].
 */
const { accent } = inkOf(false);

interface PostTextProps {
  post: Message;
  text: string;
  onLongPress: (link?: string) => void;
}

function PostText({ post, text, onLongPress }: PostTextProps) {
  const { color } = useTheme();
  // The line height grows with the reader's text size, so the gap between lines stays the same at
  // each size.
  const { message: size } = useTypeScale();
  // A post of media alone renders no text element, which would otherwise add one more gap to the
  // column.
  if (text === '') return null;
  return (
    <MessageText
      text={text}
      mentions={post.mentions}
      entities={post.entities}
      links={post.links}
      style={{ fontSize: size, lineHeight: size + POST_LINE_GAP, color: color.ink }}
      linkColor={color[accent]}
      onLongPress={onLongPress}
    />
  );
}

/**
 * Shown for persisted posts only, as the count is looked up by the post's id.
 */
function CommentsLine({ post, commentsOn, actions }: PostCardProps) {
  const styles = useThemedStyles(createStyles);
  // Read even when comments are off, since a hook can't stand behind the early return. An
  // undefined count means that it isn't known, and the label goes without a number; a known zero
  // is shown as (0).
  const count = useAppSelector(selectPostCommentCount(post.id));
  if (!commentsOn) {
    return (
      <Text variant="caption" muted style={styles.comments}>
        Комментарии отключены
      </Text>
    );
  }
  return (
    <Pressable
      accessibilityRole="button"
      hitSlop={8}
      onPress={() => actions.onComments(post)}
      style={({ pressed }) => [styles.comments, pressed && styles.pressed]}
    >
      <Icon name="message-circle" size={18} color={accent} />
      <Text variant="preview" weight="medium" color={accent}>
        {count === undefined ? 'Комментарии' : `Комментарии (${count})`}
      </Text>
    </Pressable>
  );
}

/**
 * The comments style serves both the button and the note that comments are off, so the foot of the
 * card has the same padding and rule above it in either case.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    row: { alignSelf: 'center' },
    card: { borderBottomLeftRadius: radius.md },
    words: { padding: space.md, gap: space.sm },
    caption: { flexDirection: 'row', alignItems: 'center' },
    comments: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.sm,
      paddingHorizontal: space.md,
      paddingVertical: 10,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderColor: color.border,
    },
    pressed: { opacity: 0.6 },
  });
