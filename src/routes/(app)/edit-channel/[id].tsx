/*
 * Passes the id in the path to the editing view as a channel's.
 */
import { idScreen } from '@/shell/idScreen';
import { lazyScreen } from '@/shell/lazyScreen';

const EditChannelView = lazyScreen('EditChannelView');

export default idScreen((id) => <EditChannelView channelId={id} />);
