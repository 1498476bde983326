/*
 * Shows the shared `NotBuiltYet` placeholder, handing on its props unchanged.
 */
import { NotBuiltYet } from '@/ui/layout/NotBuiltYet';

export interface DeleteAccountViewProps {
  embedded?: boolean;
  onBack?: () => void;
}

export function DeleteAccountView(props: DeleteAccountViewProps) {
  return <NotBuiltYet {...props} />;
}
