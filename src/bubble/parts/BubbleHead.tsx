/*
 * Draws what comes before a message's own content, from top to bottom: sender's name, quoted
 * message, forwards, shared post. A hoisted forward shows just its header here, while other
 * forwards are drawn whole, each in a quote. The shared post looks up its author in the store
 * before it hands over to the card.
 */
import type { SharedPostInfo } from '@/messages/sharedPost';
import { useOpenStory } from '@/navigation/openFunctions';
import { useAppSelector } from '@/store/hooks';
import { Text } from '@/ui/text';

import { wordsWidth } from '../BubbleFrame';
import type { BubbleProps } from '../MessageBubble';
import { ForwardBlock } from './ForwardBlock';
import { ForwardHeader } from './ForwardHeader';
import { QUOTE_INSET, RepliedTo } from './Quote';
import { SharedPostCard } from './SharedPostCard';
import { rowKeyOf } from '../onScreen/registry';

/** What stands above a message's own photos and words. */
export function BubbleHead(props: BubbleProps) {
  const { message, mine, senderName, quoted, onPressQuoted, openMenu, content, form } = props;
  const { columnWidth, avatar } = props;
  // `form.isForwardHoisted` requires at least one forward, since `forwards[0]` is then read
  // without a check.
  const { forwards, post } = content;
  // Media in a forward gets the width of the words less the bar and padding of the quote. Without
  // a `columnWidth` no limit is worked out.
  return (
    <>
      {form.showSenderPlate && (
        <Text variant="caption" weight="bold" color="senderName" numberOfLines={1}>
          {senderName}
        </Text>
      )}
      {quoted && <RepliedTo {...quoted} mine={mine} onPress={onPressQuoted} />}
      {form.isForwardHoisted ? (
        <ForwardHeader f={forwards[0]} mine={mine} />
      ) : (
        forwards.map((forward, index) => (
          <ForwardBlock
            key={index}
            forward={forward}
            mine={mine}
            rowKey={rowKeyOf(message)}
            maxWidth={columnWidth && wordsWidth(columnWidth, avatar !== undefined) - QUOTE_INSET}
            onLongPress={props.onLongPress}
            openMenu={openMenu}
          />
        ))
      )}
      {post && <SharedPost post={post} mine={mine} />}
    </>
  );
}

function SharedPost({ post, mine }: { post: SharedPostInfo; mine: boolean }) {
  const { postId, authorId, isWall } = post;
  const openStory = useOpenStory();
  // A post without an author looks up id 0; if no user is found, the card falls back to the name
  // sent with the post.
  const name = useAppSelector(({ users }) => users.entities.get(authorId ?? 0)?.name);
  // The card can be pressed only for a wall post with an author, since opening the story needs
  // both ids.
  return (
    <SharedPostCard
      post={post}
      mine={mine}
      ownAuthorName={name ?? null}
      onPress={isWall && authorId ? () => openStory(authorId, postId) : undefined}
    />
  );
}
