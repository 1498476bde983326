/*
 * Shows the calls as a screen of their own, with a way back.
 */
import { useRouter } from 'expo-router';

import { lazyScreen } from '@/shell/lazyScreen';

const CallsView = lazyScreen('CallsView');

export default function RecentCallsScreen() {
  const router = useRouter();
  // Without a history to go back in, the settings tab replaces this screen.
  const goBack = () =>
    router.canGoBack() ? router.back() : router.replace('/(app)/(tabs)/settings');
  return <CallsView bottomSafe onBack={goBack} />;
}
