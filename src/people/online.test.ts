// @vitest-environment jsdom
import { Messenger } from '@/lib/messenger';

import { clearOnlineSubscriptions, resubscribeOnline, subscribeOnline } from './online';
import { signedIn } from '../../test/signedIn';

test('presence is asked for again on a new connection, until the user leaves', async () => {
  const { close, server, sent } = await signedIn(1);
  const asked = (times: number) =>
    vi.waitFor(() => expect(sent('subscribeOnline')).toHaveLength(times));

  // Neither id is above 0, so nothing is sent or remembered, and the repeat has nothing to ask.
  subscribeOnline([0, -3]);
  resubscribeOnline();
  // A doubled id is sent as given, but the set holds it once: the later repeat asks for 5 and 3.
  subscribeOnline([5, 5, -1]);
  subscribeOnline([3]);
  await asked(2);
  await Messenger.authenticated(server.tokenFor(1));
  resubscribeOnline();
  await asked(3);
  expect(sent('subscribeOnline')).toEqual([{ data: [5, 5] }, { data: [3] }, { data: [5, 3] }]);

  // With the set emptied the repeat is silent, so 7 is the fourth request.
  clearOnlineSubscriptions();
  resubscribeOnline();
  subscribeOnline([7]);
  await asked(4);
  expect(sent('subscribeOnline').at(-1)).toEqual({ data: [7] });
  await close();
});
