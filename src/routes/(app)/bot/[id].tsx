/*
 * Opens the bot editor with the id in the path and a seed made from the route's parameters.
 */
import { botEditorSeedFromParams } from '@/bots/botEditorRoute';
import { idScreen } from '@/shell/idScreen';
import { lazyScreen } from '@/shell/lazyScreen';

const BotEditorView = lazyScreen('BotEditorView');

export default idScreen((id, params) => (
  <BotEditorView botId={id} seed={botEditorSeedFromParams(params)} />
));
