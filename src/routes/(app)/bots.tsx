/*
 * Shows the bots view, which takes nothing from the route.
 */
import { BotsView } from '@/bots/BotsView';

export default function BotsRoute() {
  return <BotsView />;
}
