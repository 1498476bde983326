/*
 * Renders nothing but the `NotBuiltYet` placeholder, with the props it got.
 */
import { NotBuiltYet } from '@/ui/layout/NotBuiltYet';

export interface DevicesViewProps {
  embedded?: boolean;
  onBack?: () => void;
}

export function DevicesView(props: DevicesViewProps) {
  return <NotBuiltYet {...props} />;
}
