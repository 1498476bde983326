import { randomUUID } from 'node:crypto';

import type { StoryAuthor, StoryPost } from '@/stories/types';

import { photo } from './content/media';
import { serveTests } from './testServer';

const ANNA = 1;
const ILYA = 2;
const VERA = 3;
const PETR = 4;

const names = new Map([
  [ANNA, 'Анна Соколова'],
  [ILYA, 'Илья Громов'],
  [VERA, 'Вера Громова'],
  [PETR, 'Пётр Алёшин'],
]);

const DAY_MINUTES = 24 * 60;
const sunset = { type: 'image', url: '/media/photo/lake-sunset-900x1600.png' };

/** Anna has written to Ilya, Vera to Anna; Pyotr knows nobody. */
const context = serveTests({
  people: [...names].map(([id, name]) => ({ id, name, seenMinutesAgo: 5 })),
  groups: [],
  channels: [],
  bots: [],
  conversations: [
    { kind: 'user', between: [ANNA, ILYA], lines: [{ from: ANNA, minutesAgo: 9, text: 'Тут?' }] },
    { kind: 'user', between: [ANNA, VERA], lines: [{ from: VERA, minutesAgo: 9, text: 'Ау' }] },
    {
      kind: 'wall',
      of: ANNA,
      lines: [
        { from: ANNA, minutesAgo: DAY_MINUTES + 1, media: [photo('tent')] },
        { from: ANNA, minutesAgo: DAY_MINUTES - 1, media: [photo('forest-road')] },
      ],
    },
  ],
});

const connectAll = (...people: number[]) => Promise.all(people.map(context.connect));

type Client = Awaited<ReturnType<typeof context.connect>>;

const feedOf = async (client: Client) =>
  (await client.ask<{ authors: StoryAuthor[] }>('getStoriesFeed')).authors;

const wallOf = (client: Client, live = true) =>
  client.ask<{ posts: StoryPost[]; notify: boolean }>('getUserWall', {
    userId: ANNA,
    offset: 0,
    limit: 50,
    live,
  });

const publish = (client: Client, audience: string) =>
  client.ask('publishStory', { media: [sunset], audience });

test('stories reach their audience, and are new until each has been seen', async () => {
  const [anna, ilya, vera, petr] = await connectAll(ANNA, ILYA, VERA, PETR);
  const everyone = [{ userId: ANNA, hasUnseen: true, count: 2 }];
  expect(await publish(anna, 'everyone')).toEqual({ status: true, channelId: expect.any(Number) });
  expect(await feedOf(vera)).toEqual(everyone);
  expect(await feedOf(petr)).toEqual([]);

  await publish(anna, 'contacts');
  expect(await feedOf(vera)).toEqual(everyone);
  expect(await feedOf(anna)).toEqual([{ userId: ANNA, hasUnseen: false, count: 3 }]);
  const { posts } = await wallOf(ilya);
  for (const { id } of posts) {
    expect(await feedOf(ilya)).toEqual([{ userId: ANNA, hasUnseen: true, count: 3 }]);
    await ilya.ask('markStoryViewed', { postId: id });
  }
  expect(await feedOf(ilya)).toEqual([{ userId: ANNA, hasUnseen: false, count: 3 }]);
  expect(await vera.ask('markStoryViewed', { postId: posts[2].id })).toMatchObject({
    status: false,
  });
});

test('after a day, a story is only in its author’s profile', async () => {
  const [ilya] = await connectAll(ILYA);
  expect((await wallOf(ilya)).posts).toHaveLength(1);
  expect((await wallOf(ilya, false)).posts).toHaveLength(2);
});

test('an author can be hidden, and their new stories announced', async () => {
  const [ilya] = await connectAll(ILYA);
  const userId = ANNA;
  const set = (type: string, fields: object) => ilya.ask(type, { userId, ...fields });
  expect(await set('setStoryNotify', { enabled: true })).toEqual({ status: true, enabled: true });
  expect((await wallOf(ilya)).notify).toBe(true);
  expect(await set('setStoryAuthorHidden', { hidden: true })).toEqual({
    status: true,
    enabled: true,
  });
  expect(await feedOf(ilya)).toEqual([]);
  await set('setStoryAuthorHidden', { hidden: false });
  expect(await feedOf(ilya)).toHaveLength(1);
});

test('comments and reactions are for the audience, and whoever follows the author gets a push', async () => {
  const [anna, ilya, vera] = await connectAll(ANNA, ILYA, VERA);
  const { world, url } = context.server;
  const stream = await fetch(`${url}/dev/pushes/ilyas-phone`);
  const reader = stream.body!.pipeThrough(new TextDecoderStream()).getReader();
  world.pushDevices.set('phone', { deviceToken: 'ilyas-phone', receiver: ILYA });
  await ilya.ask('setStoryNotify', { userId: ANNA, enabled: true });
  await publish(anna, 'contacts');
  const { id } = world.walls.get(ANNA)!.chat.messages.at(-1)!;
  const { value = '' } = await reader.read();
  expect(JSON.parse(value.replace('data: ', ''))).toMatchObject({
    notification: { title: 'Анна Соколова' },
    data: { storyPostId: String(id), storyAuthorId: String(ANNA) },
  });
  await reader.cancel();

  const thread = { chatId: id, chatType: 'external-resource' };
  const comment = { externalResource: id, text: 'Красиво', localId: randomUUID() };
  const answersTo = async (client: Client) => [
    await client.ask('setChatReaction', { ...thread, reactionName: 'like' }),
    await client.ask('message', { message: comment }),
  ];
  expect(await answersTo(ilya)).toMatchObject([{ userReaction: 'like' }, { status: true }]);
  expect(await answersTo(vera)).toMatchObject([{ status: false }, { status: false }]);
  expect((await wallOf(anna)).posts.at(-1)).toMatchObject({ id, commentCount: 1 });
});
