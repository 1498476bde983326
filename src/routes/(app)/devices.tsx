/*
 * Shows the devices view, which takes nothing from the route.
 */
import { DevicesView } from '@/settings/DevicesView';

export default function DevicesRoute() {
  return <DevicesView />;
}
