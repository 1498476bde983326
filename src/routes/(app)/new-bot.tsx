import { NewBotView } from '@/bots-settings/NewBotView';

export default function NewBotRoute() {
  return <NewBotView />;
}
