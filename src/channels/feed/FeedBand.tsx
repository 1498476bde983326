import { ComposerBand } from '@/conversation/ComposerBand';
import { ComposerBlock, type ComposerBlockProps } from '@/conversation/writing/ComposerBlock';
import { useAppDispatch } from '@/store/hooks';

import { ChannelSubscribeBar } from '../ChannelSubscribeBar';
import { subscribeChannel } from '../requests';
import type { ChannelPlace } from '../useChannel';

/** Whether anything stands under the posts. */
export const hasBand = ({ role, isReader, isSubscribed }: ChannelPlace) =>
  role !== null || (isReader && !isSubscribed);

/** Under the posts: the composer for the staff, or the way to follow the channel. */
export function FeedBand({ place, ...writing }: ComposerBlockProps & { place: ChannelPlace }) {
  const dispatch = useAppDispatch();
  if (place.role === null) {
    const subscribe = () => void dispatch(subscribeChannel(writing.chat.chatId, true));
    return <ChannelSubscribeBar isOffered={hasBand(place)} onSubscribe={subscribe} />;
  }
  return (
    <ComposerBand>
      <ComposerBlock {...writing} />
    </ComposerBand>
  );
}
