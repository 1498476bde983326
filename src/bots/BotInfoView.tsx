import { NotBuiltYet } from '@/ui/layout/NotBuiltYet';

export interface BotInfoViewProps {
  botId: number;
  from?: string;
  embedded?: boolean;
  onBack?: () => void;
}

export function BotInfoView(props: BotInfoViewProps) {
  return <NotBuiltYet {...props} />;
}
