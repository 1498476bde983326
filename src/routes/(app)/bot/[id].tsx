import { useLocalSearchParams } from 'expo-router';

import { BotEditorView } from '@/bots/BotEditorView';
import { botEditorSeedFromParams } from '@/bots/botEditorRoute';
import type { Params } from '@/navigation/routeParams';

export default function BotDetailRoute() {
  const params = useLocalSearchParams<Params>();
  return <BotEditorView botId={Number(params.id)} seed={botEditorSeedFromParams(params)} />;
}
