/*
 * Puts the chats header above the list and hands the list a player bar and a stories row to place;
 * the list tells the row when to hide.
 */
import { ChatsScreen } from '@/chats/list/ChatsScreen';
import { lazyOverlay } from '@/shell/lazyScreen';
import { ChatsHeader } from '@/shell/tabs/ChatsHeader';

const ContactsSync = lazyOverlay('ContactsSync');
const StoriesRow = lazyOverlay('StoriesRow');
const VoicePlayerBar = lazyOverlay('VoicePlayerBar');

export default function ChatsTab() {
  return (
    <>
      <ChatsHeader />
      <ChatsScreen
        playerBar={<VoicePlayerBar />}
        storiesRow={(isHidden) => <StoriesRow hidden={isHidden} />}
      />
      <ContactsSync />
    </>
  );
}
