import { StyleSheet } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { ComposerBlock, type ComposerBlockProps } from '@/conversation/writing/ComposerBlock';
import { useAppDispatch } from '@/store/hooks';
import { BAND_BLUR, FrostedSurface } from '@/ui/controls';
import { theme } from '@/ui/theme';

import { ChannelSubscribeBar } from '../ChannelSubscribeBar';
import { subscribeChannel } from '../requests';
import type { ChannelPlace } from '../useChannel';

/** Whether anything stands under the posts. */
export const hasBand = ({ role, isReader, isSubscribed }: ChannelPlace) =>
  role !== null || (isReader && !isSubscribed);

/** Under the posts: the composer for the staff, or the way to follow the channel. */
export function FeedBand({ place, ...writing }: ComposerBlockProps & { place: ChannelPlace }) {
  const dispatch = useAppDispatch();
  const { left, right } = useSafeAreaInsets();
  if (place.role === null) {
    const subscribe = () => void dispatch(subscribeChannel(writing.chat.chatId, true));
    return <ChannelSubscribeBar isOffered={hasBand(place)} onSubscribe={subscribe} />;
  }
  return (
    <FrostedSurface
      intensity={BAND_BLUR}
      fade="top"
      style={{ paddingLeft: left, paddingRight: right }}
      contentStyle={styles.column}
    >
      <ComposerBlock {...writing} />
    </FrostedSurface>
  );
}

const styles = StyleSheet.create({
  column: { width: '100%', maxWidth: theme.layout.content, alignSelf: 'center' },
});
