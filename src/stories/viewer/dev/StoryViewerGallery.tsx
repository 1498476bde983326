/*
 * Shows the story viewer with made-up stories, without a server. The route's parameters decide how
 * many there are, and the posts are made once and then kept. A position in the queue is the centre
 * of it all: the story, its neighbours and the counts are derived from it on every render, and the
 * viewer's callbacks move it or set it to null, which brings back the start button. What else the
 * viewer reports appears as text under the author's name.
 */
import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import type { Attachment } from '@/messages/types';
import { Button } from '@/ui/controls/Button';

import type { StoryPost } from '../../types';
import { formatStoryAge, toStoryFrame } from '../frames';
import {
  buildQueue,
  flatIndex,
  nextPost,
  positionAt,
  postAt,
  prevPost,
  totalPosts,
  type StoryStep,
} from '../queue';
import { StoryViewer } from '../StoryViewer';

const SCENES = ['lake-sunset', 'misty-mountains', 'sea-sail', 'night-city', 'cat-on-sill'];
const LONG =
  'Шесть утра, плюс четыре, кофе из кружки с отбитой ручкой. Туман лежит так, что озера не видно совсем, зато слышно.';

const VIDEO: Attachment = {
  type: 'video',
  url: '/media/clip/fireworks.mp4',
  imageUrl: '/media/photo/fireworks-360x640.png',
  // Nobody has to see all of it.
  durationMs: 1500,
};

/**
 * Numbers 2, 7, 12 and so on give the video, the others a photo. The number in the address keeps
 * photos of the same scene apart.
 */
const attachmentOf = (number: number): Attachment =>
  number % 5 === 2
    ? VIDEO
    : { type: 'image', url: `/media/photo/${SCENES[number % 5]}:${number}-540x960.png` };

/**
 * Texts vary with the id: long for 1 and 5, short for 2 and 6, none for 3 and 4. Each story is 600
 * s older than the one before. For photos only, the id is multiplied by 5, so the remainder is 0
 * and never that of the video.
 */
const postOf = (id: number, authorId: number, onlyPhotos: boolean): StoryPost => ({
  id,
  authorId,
  text: id % 4 === 1 ? LONG : id % 4 === 2 ? 'Утро' : '',
  attachments: [attachmentOf(onlyPhotos ? 5 * id : id)],
  created: Date.now() / 1000 - id * 600,
  edited: 0,
  commentCount: id % 3,
});

/**
 * The viewer by itself, with so many `authors` and `stories` of each. `photos`: no videos; `mine`: the first
 * author is the user; `paused`: only taps and drags lead on.
 */
export function StoryViewerGallery() {
  const params = useLocalSearchParams<Record<string, string>>();
  // Built on the first render only, so ages don't shift while one watches; later changes of the
  // counts have no effect.
  const [posts] = useState(() => {
    const { authors = 3, stories = 3 } = params;
    // Ids start at 1 and run through all authors: with 3 stories each, 1 to 3 belong to author 1,
    // and 4 to author 2.
    return Array.from({ length: Number(authors) * Number(stories) }, (_, i) =>
      postOf(i + 1, Math.floor(i / Number(stories)) + 1, 'photos' in params),
    );
  });
  const [position, setPosition] = useState<{ author: number; post: number } | null>(null);
  const [reactions, setReactions] = useState<Record<number, string | null>>({});
  const [said, setSaid] = useState('');

  const authors = [...new Set(posts.map(({ authorId }) => authorId))];
  const idsOf = (authorId: number) =>
    posts.filter((post) => post.authorId === authorId).map(({ id }) => id);
  const queue = buildQueue(authors.map((userId) => ({ userId, postIds: idsOf(userId) })));

  if (!position) {
    return (
      <View style={styles.start}>
        <Button label="Смотреть" onPress={() => setPosition({ author: 0, post: 0 })} />
      </View>
    );
  }

  const go = (step: StoryStep) => setPosition(step.type === 'move' ? step.position : null);
  const frameIndex = flatIndex(queue, position);
  // Before the first and after the last story there is no place, so the result is null and the
  // viewer gets no neighbour on that side.
  const frameAt = (index: number) => {
    const place = positionAt(queue, index);
    return toStoryFrame(place && posts.find(({ id }) => id === postAt(queue, place)));
  };
  const post = frameAt(frameIndex)!;
  const myReaction = reactions[post.id] ?? null;
  return (
    <StoryViewer
      post={post}
      postCount={queue[position.author].postIds.length}
      postIndex={position.post}
      frameIndex={frameIndex}
      frameCount={totalPosts(queue)}
      prevFrame={frameAt(frameIndex - 1)}
      nextFrame={frameAt(frameIndex + 1)}
      authorName={`Автор ${post.authorId}, история ${post.id}`}
      authorSubtitle={said || formatStoryAge(post.created)}
      isMine={'mine' in params && post.authorId === 1}
      loading={false}
      reactions={{ love: post.id % 3, like: myReaction ? 1 : 0 }}
      myReaction={myReaction}
      commentCount={post.id % 3}
      paused={'paused' in params}
      onNext={() => go(nextPost(queue, position))}
      onPrev={() => go(prevPost(queue, position))}
      onClose={() => setPosition(null)}
      onReply={setSaid}
      onReact={(key) => {
        // A null key becomes the text "null", so it shows in the subtitle too.
        setSaid(String(key));
        setReactions({ ...reactions, [post.id]: key });
      }}
      onOpenReactions={() => setSaid('Реакции')}
      onOpenComments={() => setSaid('Комментарии')}
      onMenu={() => setSaid('Меню')}
    />
  );
}

const styles = StyleSheet.create({
  start: { flex: 1, alignItems: 'center', justifyContent: 'center' },
});
