import { NotBuiltYet } from '@/ui/layout/NotBuiltYet';

interface CallsViewProps {
  /** Keeps the list clear of the bottom edge. */
  bottomSafe?: boolean;
  embedded?: boolean;
  onBack?: () => void;
}

export function CallsView({ onBack }: CallsViewProps) {
  // It has a bar of its own wherever something leads back.
  return <NotBuiltYet embedded onBack={onBack} />;
}
