import { useNavigation, useRouter } from 'expo-router';

import { isExpandedNow } from '@/ui/layout/breakpoint';

import { TABS } from './openAboveTabs';
import { requestPaneSelection } from './paneSelection';
import type { Address, PaneSelection } from './types';

interface Options {
  /** The screen that the modal was opened from stays beneath the target. */
  keepCaller?: boolean;
}

/** Opens a chat or the like from a modal, which closes: in the pane of the wide layout, else as a screen. */
export const useOpenFromModal = () => {
  const router = useRouter();
  const navigation = useNavigation();

  return (selection: PaneSelection, address: Address, { keepCaller = false }: Options = {}) => {
    if (!navigation.isFocused()) return;
    const depth = navigation.getState()?.routes.length ?? 1;
    const isAlone = depth === 1;
    const isExpanded = isExpandedNow();

    if (keepCaller && !isAlone) {
      // With only the tabs beneath, the pane is what the user comes back to.
      if (!isExpanded || depth > 2) return router.replace(address);
      router.back();
      return requestPaneSelection(selection);
    }

    if (!isAlone) router.dismissAll();
    if (isExpanded) {
      if (isAlone) router.replace(TABS);
      requestPaneSelection(selection);
    } else if (isAlone) router.replace(address);
    else router.navigate(address);
  };
};
