import { NotBuiltYet } from '@/ui/layout/NotBuiltYet';

export interface CallsViewProps {
  /** Keeps the list clear of the bottom edge. */
  bottomSafe?: boolean;
  embedded?: boolean;
  onBack?: () => void;
}

export function CallsView(props: CallsViewProps) {
  return <NotBuiltYet {...props} />;
}
