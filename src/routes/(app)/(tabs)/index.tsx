import { ChatsScreen } from '@/chats/list/ChatsScreen';
import { lazyOverlay } from '@/shell/lazyScreen';

const ContactsSync = lazyOverlay('ContactsSync');
const VoicePlayerBar = lazyOverlay('VoicePlayerBar');

export default function ChatsTab() {
  return (
    <>
      <ChatsScreen playerBar={<VoicePlayerBar />} />
      <ContactsSync />
    </>
  );
}
