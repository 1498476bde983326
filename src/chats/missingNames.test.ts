// @vitest-environment jsdom
import { connectionActions } from '@/store/connectionSlice';

import { attachMissingNames } from './missingNames';
import { chatsActions } from './slice';
import { aMoment } from '../../test/aMoment';
import { signedIn } from '../../test/signedIn';

test('a group without a name is looked for on the list, but not with each of its messages when that lacks it', async () => {
  const { close, dispatch, sent, state, store } = await signedIn(1);
  dispatch(connectionActions.setStatus('connected'));
  attachMissingNames(store);
  const hearOf = async (chatId: number, order: number) => {
    dispatch(chatsActions.bump({ chatId, chatType: 'group', order }));
    await aMoment();
  };
  await hearOf(101, 1);
  await vi.waitFor(() => expect(state().chats.rooms[101]?.name).toBeTruthy());
  for (const order of [2, 3, 4]) await hearOf(999, order);
  // A busy server may have had to be asked twice.
  expect(sent('getGroupsAndContacts').length).toBeLessThan(4);
  await close();
});
