/*
 * Shows the view for a new bot, so there is no id yet.
 */
import { NewBotView } from '@/bots/NewBotView';

export default function NewBotRoute() {
  return <NewBotView />;
}
