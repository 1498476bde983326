import { useLocalSearchParams } from 'expo-router';

import { botEditorSeedFromParams } from '@/bots/botEditorRoute';
import { BotEditorView } from '@/bots/BotEditorView';
import type { Params } from '@/navigation/routeParams';

export default function BotDetailRoute() {
  const params = useLocalSearchParams<Params>();
  return <BotEditorView botId={Number(params.id)} seed={botEditorSeedFromParams(params)} />;
}
