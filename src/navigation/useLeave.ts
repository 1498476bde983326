import { useNavigation, useRouter } from 'expo-router';

import { useIsThere } from '@/ui/useIsThere';

import { TABS } from './openAboveTabs';
import { useChatSelection } from './paneSelection';
import type { Address } from './types';

interface Options {
  embedded?: boolean;
  onBack?: () => void;
  /** Where a screen leads that has nothing beneath it. */
  fallback?: Address;
}

/**
 * Closes the view: the pane goes back to what it showed before, a screen to the one beneath. Acts only while
 * the view is still the one shown, so that a late answer may call it, and an impatient finger twice.
 */
export const useLeave = ({ embedded, onBack, fallback = TABS }: Options = {}) => {
  const router = useRouter();
  const navigation = useNavigation();
  const isThere = useIsThere();
  return () => {
    if (!isThere.current) return;
    if (embedded) onBack?.();
    else if (!navigation.isFocused()) return;
    else if (router.canGoBack()) router.back();
    else router.replace(fallback);
  };
};

/** For when what was shown is gone for good: empties the pane, or closes every screen above the tabs. */
export const useLeaveAll = (embedded = false) => {
  const router = useRouter();
  const { select } = useChatSelection();
  return () => (embedded ? select(null) : router.dismissTo(TABS));
};
