import { NotBuiltYet } from '@/ui/layout/NotBuiltYet';

export interface BotsViewProps {
  embedded?: boolean;
  onBack?: () => void;
}

export function BotsView(props: BotsViewProps) {
  return <NotBuiltYet {...props} />;
}
