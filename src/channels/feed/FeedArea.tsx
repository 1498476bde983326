import type { RefObject } from 'react';
import { StyleSheet, View } from 'react-native';

import { HeartLayer } from '@/bubble/touch/HeartLayer';
import type { MessageListHandle } from '@/bubble/types';
import { JumpToLatest } from '@/conversation/bars/JumpToLatest';
import { ListButtons } from '@/conversation/bars/ListButtons';
import { useJumpToLatest } from '@/conversation/bars/useJumpToLatest';
import { useVoiceJump } from '@/conversation/bars/useVoiceJump';
import { MediaViewerHost } from '@/media/viewer/MediaViewerHost';
import { selectLoadedChat } from '@/messages/selectors';
import { chatKey } from '@/store/chatKey';
import { useAppSelector } from '@/store/hooks';

import { PostList, type PostListProps } from './PostList';

interface FeedAreaProps extends Omit<PostListProps, 'ref' | 'onScroll'> {
  list: RefObject<MessageListHandle | null>;
}

/** The posts, and the button that floats over their lower corner. */
export function FeedArea({ list, ...props }: FeedAreaProps) {
  const key = chatKey(props.channelId, 'channel');
  const { ids, loaded } = useAppSelector(selectLoadedChat(key));
  const latest = useJumpToLatest(ids);
  useVoiceJump(key, loaded, (postId) => list.current?.jumpTo(postId) ?? false);
  return (
    <View style={styles.area}>
      <HeartLayer>
        <MediaViewerHost>
          <PostList ref={list} {...props} onScroll={latest.onScroll} />
        </MediaViewerHost>
      </HeartLayer>
      <ListButtons>
        {latest.visible && (
          <JumpToLatest count={latest.count} onPress={() => list.current?.scrollToNewest()} />
        )}
      </ListButtons>
    </View>
  );
}

const styles = StyleSheet.create({ area: { flex: 1 } });
