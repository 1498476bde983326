import { useEffect, useState, type ComponentType, type ReactNode } from 'react';

import { captureError } from '@/lib/clientLog';
import { keepTrying } from '@/lib/keepTrying';
import { warnBg } from '@/lib/warnBg';

interface LazySurfaceProps<Props> {
  /** Until the view is there. */
  fallback: ReactNode;
  props: Props;
}

/**
 * A view that needs a large package, which comes with the first call and then stays. The line may be cut just
 * then, so it is asked for again for as long as the call waits for it.
 */
export const lazySurface = <Props extends object>(
  area: string,
  load: () => Promise<ComponentType<Props>>,
) => {
  let loaded: ComponentType<Props> | null = null;

  return function LazySurface({ fallback, props }: LazySurfaceProps<Props>) {
    const [View, setView] = useState(() => loaded);
    const isThere = View !== null;

    useEffect(() => {
      if (isThere) return undefined;
      let isGone = false;
      const stop = keepTrying(async () => {
        try {
          loaded = await load();
          if (!isGone) setView(() => loaded);
          return true;
        } catch (error) {
          captureError(error, area);
          warnBg(area, error);
          return false;
        }
      });
      return () => {
        isGone = true;
        stop();
      };
    }, [isThere]);

    return View ? <View {...props} /> : fallback;
  };
};
