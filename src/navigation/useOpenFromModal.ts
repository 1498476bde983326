import { useNavigation, useRouter } from 'expo-router';

import { TABS } from './openAboveTabs';
import { aboveShown, hasPaneNow, requestPaneSelection } from './paneSelection';
import { selectionRoute } from './routes';
import type { PaneSelection } from './types';

interface Options {
  /** The screen that the modal was opened from stays beneath the target. */
  keepCaller?: boolean;
}

/** Opens a chat or the like from a modal, which closes: in the pane where there is one, else as a screen. */
export const useOpenFromModal = () => {
  const router = useRouter();
  const navigation = useNavigation();

  return (selection: PaneSelection, { keepCaller = false }: Options = {}) => {
    if (!navigation.isFocused()) return;
    const depth = navigation.getState()?.routes.length ?? 1;
    const isAlone = depth === 1;
    const hasPane = hasPaneNow();
    const address = selectionRoute(selection);

    if (keepCaller && !isAlone) {
      // With only the tabs beneath, the pane is what the user comes back to.
      if (!hasPane || depth > 2) return router.replace(address);
      router.back();
      return requestPaneSelection(aboveShown(selection));
    }

    if (!isAlone) router.dismissAll();
    if (hasPane) {
      if (isAlone) router.replace(TABS);
      requestPaneSelection(selection);
    } else if (isAlone) router.replace(address);
    else router.navigate(address);
  };
};
