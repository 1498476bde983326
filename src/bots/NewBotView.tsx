import { NotBuiltYet } from '@/ui/layout/NotBuiltYet';

export interface NewBotViewProps {
  embedded?: boolean;
  onBack?: () => void;
}

export function NewBotView(props: NewBotViewProps) {
  return <NotBuiltYet {...props} />;
}
