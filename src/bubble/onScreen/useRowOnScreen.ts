import { use, useCallback, useSyncExternalStore } from 'react';

import { OnScreenMessagesContext } from './registry';

const nothingChanges = () => () => {};

/** Whether the row can be seen. Outside a conversation or a channel's feed it never can. */
export const useRowOnScreen = (rowKey?: string): boolean => {
  const registry = use(OnScreenMessagesContext);
  const isOnScreen = useCallback(() => registry?.isOnScreen(rowKey) ?? false, [registry, rowKey]);
  return useSyncExternalStore(registry?.subscribe ?? nothingChanges, isOnScreen, isOnScreen);
};
