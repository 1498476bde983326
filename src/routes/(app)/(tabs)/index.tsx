import { ChatsScreen } from '@/chats/list/ChatsScreen';
import { lazyOverlay } from '@/shell/lazyScreen';

const VoicePlayerBar = lazyOverlay('VoicePlayerBar');

export default function ChatsTab() {
  return <ChatsScreen playerBar={<VoicePlayerBar />} />;
}
