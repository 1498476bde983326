import { BotsView } from '@/bots-settings/BotsView';

export default function BotsRoute() {
  return <BotsView />;
}
