/*
 * Passes the id in the path to the roles view as a channel's.
 */
import { idScreen } from '@/shell/idScreen';
import { lazyScreen } from '@/shell/lazyScreen';

const ChannelRolesView = lazyScreen('ChannelRolesView');

export default idScreen((id) => <ChannelRolesView channelId={id} />);
