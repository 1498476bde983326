import { useEffect, useState, type ComponentType } from 'react';

import { captureError } from '@/lib/clientLog';
import { keepTrying } from '@/lib/keepTrying';
import { warnBg } from '@/lib/warnBg';

/**
 * A view that needs a large package, which comes with the first call and then stays. The line may be cut just
 * then, so it is asked for again for as long as there is a call. Gives a hook: null until the view is there.
 */
export const lazyView = <Props extends object>(
  area: string,
  load: () => Promise<ComponentType<Props>>,
) => {
  let loaded: ComponentType<Props> | null = null;

  return function useLazyView() {
    const [View, setView] = useState(() => loaded);
    const isThere = View !== null;

    useEffect(() => {
      if (isThere) return undefined;
      return keepTrying(async (isWanted) => {
        try {
          loaded = await load();
          if (isWanted()) setView(() => loaded);
          return true;
        } catch (error) {
          captureError(error, area);
          warnBg(area, error);
          return false;
        }
      });
    }, [isThere]);

    return View;
  };
};
