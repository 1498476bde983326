/*
 * Covers the links to channels and posts, and the decision at each step of the search for a linked
 * post. That decision depends on nothing but its arguments, so a table of rows will do, without a
 * feed.
 */
import { channelLink, channelPostLink, POST_JUMP_MAX_PAGES, postJumpDecision } from './postLinks';

// Two different bases, so that each result shows which of them it was built from.
vi.mock('@/lib/config', () => ({
  config: { webBaseUrl: 'https://web.example', shortLinkBaseUrl: 'https://short.example' },
}));

it('links to a channel by its handle, or else by its id, and to a post that has been published', () => {
  expect(channelLink(7, 'news')).toBe('https://short.example/u/news');
  expect(channelLink(7)).toBe('https://web.example/channel/7');
  expect(channelPostLink(7, 42, 'news')).toBe('https://short.example/u/news?post=42');
  expect(channelPostLink(7, 42)).toBe('https://web.example/channel/7?post=42');
  // A post whose id isn't above zero can't be linked to yet, so the link ends at the channel.
  expect(channelPostLink(7, -3, 'news')).toBe('https://short.example/u/news');
});

/**
 * The newest page has come and no older one was asked for.
 */
const START = { loaded: true, pagesLoaded: 0, lastBeforeId: null };

// Ids run from newest to oldest. With 200 and 120 loaded, 150 would have to stand between them and
// is missing, while 90 may be further back. If 120 is still the oldest after a page before 120 was
// asked for, nothing older exists. With 170 in its place that page did bring posts, so only the
// cap ends the search.
it.each([
  ['is loaded', 150, [200, 150, 120], { ...START, loaded: false }, { kind: 'jump', index: 1 }],
  ['may come with the first page', 90, [200], { ...START, loaded: false }, { kind: 'wait' }],
  ['is older', 90, [200, 120], START, { kind: 'load-older', beforeId: 120 }],
  ['is no id', 1.5, [200], START, { kind: 'give-up', reason: 'invalid-target' }],
  ['has no feed', 90, [], START, { kind: 'give-up', reason: 'empty-feed' }],
  ['was deleted', 150, [200, 120], START, { kind: 'give-up', reason: 'missing' }],
  [
    'is older than the oldest',
    90,
    [200, 120],
    { ...START, pagesLoaded: 1, lastBeforeId: 120 },
    { kind: 'give-up', reason: 'exhausted' },
  ],
  [
    'is too far',
    90,
    [200, 120],
    { ...START, pagesLoaded: POST_JUMP_MAX_PAGES, lastBeforeId: 170 },
    { kind: 'give-up', reason: 'page-cap' },
  ],
])('decides about a post that %s', (_, target, ids, progress, decision) => {
  expect(postJumpDecision(target, ids, progress)).toEqual(decision);
});
