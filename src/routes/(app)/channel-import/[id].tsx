/*
 * Passes the id in the path to the import view as a channel's.
 */
import { idScreen } from '@/shell/idScreen';
import { lazyScreen } from '@/shell/lazyScreen';

const ChannelImportView = lazyScreen('ChannelImportView');

export default idScreen((id) => <ChannelImportView channelId={id} />);
