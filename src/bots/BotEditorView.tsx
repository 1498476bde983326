import { NotBuiltYet } from '@/ui/layout/NotBuiltYet';

import type { BotEditorSeed } from './botEditorRoute';

export interface BotEditorViewProps {
  botId: number;
  seed: BotEditorSeed;
  embedded?: boolean;
  onBack?: () => void;
}

export function BotEditorView(props: BotEditorViewProps) {
  return <NotBuiltYet {...props} />;
}
