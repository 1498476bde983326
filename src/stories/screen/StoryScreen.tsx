/*
 * Connects the state from ./playing with the viewer. One Playing value holds the queue, the walls
 * that have come and the position, and it changes through pure functions handed to setPlaying: a
 * wall that arrives, a step on or back, a choice in the menu. The walls are fetched by children
 * that draw nothing, mounted for the author in view and the neighbours until their stories are
 * there. Seen marks, reactions and comments follow from the current story. Once the state says
 * isOver, the screen leaves by itself as soon as it has the focus.
 */
import { useIsFocused, useLocalSearchParams, useNavigation, useRouter } from 'expo-router';
import { StatusBar } from 'expo-status-bar';
import { useEffect, useEffectEvent, useRef, useState } from 'react';

import { openPostComments } from '@/channels/comments';
import { asIdText } from '@/lib/readers';
import { warnBg } from '@/lib/warnBg';
import { sendMessage } from '@/messages/outbox/sendMessage';
import type { Address } from '@/navigation/types';
import { useIsWatched } from '@/navigation/useIsWatched';
import { useLeave } from '@/navigation/useLeave';
import { loadUnknownUsers } from '@/people/requests';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { useActionSheetOpen } from '@/ui/sheet';

import { markStoryViewed } from '../requests';
import { loadStories } from '../row/loadStories';
import type { StoryPost } from '../types';
import {
  authorShown,
  goBack,
  goOn,
  type Playing,
  startPlaying,
  storyAt,
  type StoryParams,
  wallCame,
  wallsWanted,
} from './playing';
import { useReactions } from './useReactions';
import { useStoryMenu } from './useStoryMenu';
import { WallLoading } from './WallLoading';
import { formatStoryAge, toStoryFrame } from '../viewer/frames';
import { flatIndex, positionAt, totalPosts } from '../viewer/queue';
import { StoryViewer } from '../viewer/StoryViewer';

/** Plays the stories of one or several people, one after the other. */
export function StoryScreen() {
  const params = useLocalSearchParams() as StoryParams;
  // A tapped notification may put another story in its place.
  return <Stories key={JSON.stringify(params)} params={params} />;
}

function Stories({ params }: { params: StoryParams }) {
  const ownId = useAppSelector(({ auth }) => auth.userId);
  // Evaluated on mount only. Other route parameters take effect because the key in StoryScreen
  // mounts this component anew.
  const [playing, setPlaying] = useState(() => startPlaying(params, ownId));
  const { queue, walls, position } = playing;
  // Known as soon as the queue has the author, while the story stays null until the wall has come.
  // The name and isMine therefore don't have to wait.
  const authorId = authorShown(playing);
  const story = storyAt(playing, position);
  // Known before the story has come.
  const isMine = authorId !== null && authorId === ownId;
  const isFocused = useIsFocused();
  const isSheetOpen = useActionSheetOpen();
  const authorName = useAuthorName(authorId);
  const { close, replaceWith, openComments } = useWaysOut(playing, isFocused);
  const { summary, react } = useReactions(story?.id);
  const { commentCount, comment } = useComments(story);
  const openMenu = useStoryMenu({
    isMine,
    isFollowed: walls.get(authorId ?? 0)?.notify ?? false,
    setPlaying,
    replaceWith,
  });
  // The id that the viewer last reported through onSeen. It may lag behind the story in view after
  // a step.
  const [seenId, setSeenId] = useState<number>();

  // Counts through the posts of all authors. Below 0 there is no place in the queue, and nextFrame
  // has to stay null then: from -1, index + 1 would be 0 and offer the very first story as the
  // next one.
  const index = flatIndex(queue, position);
  const postCount = queue[position.author]?.postIds.length ?? 1;
  // After a step from 11 to 12, seenId is still 11 until the viewer reports again. Comparing it
  // with the current story keeps 12 from being marked too early. With 3 posts, the one at place 2
  // is the author's last.
  useViewedMarks(seenId === story?.id ? seenId : undefined, position.post === postCount - 1);
  const frameAt = (place: number) => toStoryFrame(storyAt(playing, positionAt(queue, place)));
  const frame = toStoryFrame(story);
  return (
    <>
      {wallsWanted(playing).map((userId) => (
        <WallLoading
          key={userId}
          userId={userId}
          live={!asIdText(params.post)}
          isShown={userId === authorId}
          onLoaded={(of, wall) => setPlaying((now) => wallCame(now, of, wall))}
        />
      ))}
      {/* The stories are dark whatever the theme is. */}
      {isFocused && <StatusBar style="light" />}
      <StoryViewer
        post={frame}
        postCount={postCount}
        postIndex={position.post}
        frameIndex={index}
        frameCount={totalPosts(queue)}
        prevFrame={frameAt(index - 1)}
        nextFrame={index < 0 ? null : frameAt(index + 1)}
        authorName={authorName}
        authorSubtitle={story ? formatStoryAge(story.created, story.edited) : ''}
        isMine={isMine}
        loading={authorId !== null && !walls.has(authorId)}
        reactions={summary?.reactions ?? null}
        myReaction={summary?.userReaction ?? null}
        commentCount={commentCount}
        paused={!isFocused || isSheetOpen}
        onSeen={setSeenId}
        onNext={() => setPlaying(goOn)}
        onPrev={() => setPlaying(goBack)}
        onClose={close}
        onReply={comment}
        onReact={(key) => void react(key)}
        onOpenReactions={
          isMine && story
            ? () =>
                replaceWith({
                  pathname: '/(app)/reactors',
                  params: { chatId: String(story.id), chatType: 'external-resource' },
                })
            : undefined
        }
        onOpenComments={() => {
          // The id and the author come from the story itself, the thumbnail from the frame that is
          // drawn. An empty string is passed on when the frame has no image.
          if (story) openComments(story, frame?.imageUrl ?? '');
        }}
        onMenu={story ? () => openMenu(story) : undefined}
      />
    </>
  );
}

/** Each leads away from the screen once, and only while it is the one shown. */
const useWaysOut = ({ isOver }: Playing, isFocused: boolean) => {
  const dispatch = useAppDispatch();
  const router = useRouter();
  const navigation = useNavigation();
  const close = useLeave();
  // Lets the effect below call the latest close without depending on it, so a new function on a
  // later render doesn't run the effect again.
  const closeNow = useEffectEvent(close);
  useEffect(() => {
    // If the stories end while another screen lies on top, nothing happens until this one has the
    // focus again, and then it closes.
    if (isOver && isFocused) closeNow();
  }, [isOver, isFocused]);

  const replaceWith = (address: Address) => {
    // Asks at the time of the call, not of the last render: menu actions and late taps may come
    // when the user has already left, and replacing then would take away some other screen.
    if (navigation.isFocused()) router.replace(address);
  };
  const openComments = ({ id, authorId }: StoryPost, storyThumb: string) => {
    void dispatch(openPostComments(id));
    // Has to come before replaceWith, because the option belongs to this screen.
    navigation.setOptions({ animation: 'none' });
    replaceWith({
      pathname: '/(app)/chat/[type]/[id]',
      params: {
        type: 'external-resource',
        id: String(id),
        storyAuthor: String(authorId),
        storyThumb,
      },
    });
  };
  return { close, replaceWith, openComments };
};

/**
 * Marks each story as seen when the user really sees it, also when they come back to it. After an author's last
 * one the row above the chats is brought up to date, so that it doesn't change under the finger later.
 */
const useViewedMarks = (storyId: number | undefined, isLast: boolean) => {
  const dispatch = useAppDispatch();
  const isWatched = useIsWatched();
  const marked = useRef<number>(undefined);
  useEffect(() => {
    // The ref stops a second request when the effect runs again only because isLast or isWatched
    // changed. Passing undefined in between resets it, so a story that is seen again is marked
    // again. While nobody watches, the ref stays untouched and the mark is made up for later.
    if (!isWatched || storyId === marked.current) return;
    marked.current = storyId;
    const mark = async (id: number) => {
      // Awaited before the row is loaded, so that the new row can already take this view into
      // account.
      await markStoryViewed(id);
      if (isLast) await dispatch(loadStories());
    };
    if (storyId) void mark(storyId);
  }, [dispatch, isWatched, storyId, isLast]);
};

const useComments = (story: StoryPost | null) => {
  const dispatch = useAppDispatch();
  /** How many the user has written here, by story. */
  const [sent, setSent] = useState<Partial<Record<number, number>>>({});
  const comment = (text: string) => {
    if (!story) return;
    const { id } = story;
    // Counted at once, without waiting for the server. A story that came with 4 comments shows 6
    // after two are sent here. The updater form keeps both when they follow each other quickly.
    setSent((counts) => ({ ...counts, [id]: (counts[id] ?? 0) + 1 }));
    dispatch(sendMessage(id, 'external-resource', text, { noDraft: true })).catch((error) =>
      warnBg('story.comment', error),
    );
  };
  return { commentCount: story ? story.commentCount + (sent[story.id] ?? 0) : 0, comment };
};

const useAuthorName = (authorId: number | null) => {
  const dispatch = useAppDispatch();
  const isConnected = useAppSelector(selectIsConnected);
  const name = useAppSelector(({ users }) => users.entities.get(authorId ?? 0)?.name);
  useEffect(() => {
    // Runs again for each new author and whenever the connection comes back.
    if (isConnected) void dispatch(loadUnknownUsers([authorId]));
  }, [dispatch, isConnected, authorId]);
  // An author without a known name gets the placeholder name, but no author at all gives an empty
  // string.
  return authorId ? name || 'Без имени' : '';
};
