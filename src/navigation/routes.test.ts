/*
 * Checks that pane selections, screen addresses and URLs agree with each other. Selections go
 * through selectionRoute and routeHref to a URL, and routeSelection is tried the other way on its
 * own table. The last test reads the sources from disk and compares the addresses written there
 * with the screen files.
 */
import { readdirSync, readFileSync } from 'node:fs';

import { routeHref, routeSelection, selectionRoute } from './routes';
import type { PaneSelection } from './types';

const BOT = { id: 4, name: 'Лейка', handle: 'leika_bot', privacy: false };

// A chat of type 'channel' gets the same URL as a channel. The `backTo` of the user row leaves no
// trace in the URL.
test.each<[PaneSelection, string]>([
  [{ kind: 'chat', chatId: 9, chatType: 'group' }, '/chat/group/9'],
  [{ kind: 'chat', chatId: 9, chatType: 'channel' }, '/channel/9'],
  [{ kind: 'channel', channelId: 7 }, '/channel/7'],
  [{ kind: 'channelInfo', channelId: 7 }, '/channel-info/7'],
  [{ kind: 'group', roomId: 3 }, '/group/3'],
  [{ kind: 'user', userId: 5, backTo: { kind: 'group', roomId: 3 } }, '/user/5'],
  [{ kind: 'botInfo', botId: 4 }, '/bot-info/4'],
  [{ kind: 'editor', editor: { screen: 'editChannel', channelId: 7 } }, '/edit-channel/7'],
  [{ kind: 'editor', editor: { screen: 'addMembers', roomId: 3 } }, '/add-members/3'],
  [{ kind: 'editor', editor: { screen: 'botEditor', bot: BOT } }, '/bot/4'],
  [{ kind: 'editor', editor: { screen: 'newBot' } }, '/new-bot'],
  [{ kind: 'settings', screen: 'recentCalls' }, '/recent-calls'],
])('%j has a screen of its own', (selection, href) =>
  expect(routeHref(selectionRoute(selection))).toBe(href),
);

// An empty handle counts as none; toEqual shows that no further parameter comes along.
test('the handle goes along only when there is one', () => {
  const paramsFor = (handle?: string) => selectionRoute({ kind: 'user', userId: 5, handle });
  expect(paramsFor('anna')).toMatchObject({ params: { id: '5', handle: 'anna' } });
  expect(paramsFor('')).toEqual({ pathname: '/(app)/user/[id]', params: { id: '5' } });
});

test('the tabs have an empty URL, and a missing parameter leaves its place empty', () => {
  expect(routeHref('/(app)/(tabs)')).toBe('');
  expect(routeHref('/(app)/(tabs)/contacts')).toBe('/contacts');
  expect(routeHref({ pathname: '/(app)/chat/[type]/[id]', params: { id: '9' } })).toBe('/chat//9');
});

// The patterns are anchored at both ends, so a further segment, a query or a minus sign gives
// null. Profiles and info screens have URLs but no way back.
test.each<[string, PaneSelection | null]>([
  ['/chat/bot/12', { kind: 'chat', chatType: 'bot', chatId: 12 }],
  ['/chat/external-resource/12', { kind: 'chat', chatType: 'external-resource', chatId: 12 }],
  ['/channel/7', { kind: 'channel', channelId: 7 }],
  ['/chat/robot/12', null],
  ['/chat/user/-4', null],
  ['/chat/user/4/more', null],
  ['/channel/7?post=1', null],
  ['/channel-info/7', null],
  ['/user/5', null],
  ['/', null],
])('%s leads back to a selection, or not', (url, selection) =>
  expect(routeSelection(url)).toEqual(selection),
);

test('every address in the code leads to a screen', () => {
  // The paths are relative, so the tests have to run from the root of the project.
  const files = readdirSync('src', { recursive: true, encoding: 'utf8' });
  const addresses = files
    .filter((file) => /(?<!\.test)\.tsx?$/.test(file))
    .flatMap(
      (file) => readFileSync(`src/${file}`, 'utf8').match(/(?<=')\/\((app|auth)\)[^']*/g) ?? [],
    );
  // An index or layout file stands for its folder: 'routes/(app)/(tabs)/_layout.tsx' becomes
  // '/routes/(app)/(tabs)'.
  const known = files.map((file) => `/${file.replace(/(\/index|\/_layout)?\.tsx$/, '')}`);
  // Without this a search that finds nothing would pass the next check too.
  expect(addresses.length).toBeGreaterThan(30);
  expect(addresses.filter((address) => !known.includes(`/routes${address}`))).toEqual([]);
});
