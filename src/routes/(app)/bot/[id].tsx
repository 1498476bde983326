import { useLocalSearchParams } from 'expo-router';

import { botEditorSeedFromParams } from '@/bots/botEditorRoute';
import type { Params } from '@/navigation/routeParams';
import { lazyScreen } from '@/shell/lazyScreen';

const BotEditorView = lazyScreen('BotEditorView');

export default function BotDetailRoute() {
  const params = useLocalSearchParams<Params>();
  return <BotEditorView botId={Number(params.id)} seed={botEditorSeedFromParams(params)} />;
}
