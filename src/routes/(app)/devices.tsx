import { DevicesView } from '@/bots-settings/DevicesView';

export default function DevicesRoute() {
  return <DevicesView />;
}
