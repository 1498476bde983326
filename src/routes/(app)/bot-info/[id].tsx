/*
 * Shows a bot by its id alone, without the editor's seed.
 */
import { idScreen } from '@/shell/idScreen';
import { lazyScreen } from '@/shell/lazyScreen';

const BotInfoView = lazyScreen('BotInfoView');

export default idScreen((id) => <BotInfoView botId={id} />);
