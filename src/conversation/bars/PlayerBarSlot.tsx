import { useAppSelector } from '@/store/hooks';
import { lazyModule } from '@/ui/lazyModule';

const bar = lazyModule(() => import('./VoicePlayerBar'));
const VoicePlayerBar = bar.view('VoicePlayerBar');

/** For screens that come before anything can play: the player's bar is loaded when it has something to show. */
export function PlayerBarSlot() {
  const isPlaying = useAppSelector(({ audioPlayback }) => audioPlayback.nowPlaying !== null);
  if (!isPlaying) return null;
  void bar.load();
  return <VoicePlayerBar />;
}
