/*
 * Shows a channel's feed by its id, with the post to anchor at taken from the parameters.
 */
import { anchorPostIdOf } from '@/navigation/routeParams';
import { idScreen } from '@/shell/idScreen';
import { lazyScreen } from '@/shell/lazyScreen';

const ChannelFeedView = lazyScreen('ChannelFeedView');

export default idScreen((id, params) => (
  <ChannelFeedView channelId={id} anchorPostId={anchorPostIdOf(params)} />
));
