import { useSyncExternalStore, type ComponentType } from 'react';

import { createListeners } from '@/lib/listeners';
import { warnBg } from '@/lib/warnBg';
import { reloadIfReplaced, untilOnline } from '@/platform/pageBuild';

const FIRST_WAIT_MS = 500;
const LONGEST_WAIT_MS = 8000;

/** Code that isn't there from the start. In a browser it comes in a script of its own. */
export const lazyModule = <Module extends object>(importIt: () => Promise<Module>) => {
  let module: Module | undefined;
  let isLoading = false;
  const { subscribe, tell } = createListeners();

  const loaded = (result: Module) => {
    module = result;
    tell();
  };

  /** Tries until it has it: the line may be cut. */
  const load = async () => {
    if (module || isLoading) return;
    isLoading = true;
    for (let wait = FIRST_WAIT_MS; ; wait = Math.min(wait * 2, LONGEST_WAIT_MS)) {
      try {
        const result: Promise<Module> & { _result?: unknown } = importIt();
        // The phone has all code at hand, and the bundler's runtime says so without a wait.
        const atOnce = result._result as Module | Promise<Module> | undefined;
        return loaded(atOnce && !('then' in atOnce) ? atOnce : await result);
      } catch (error) {
        warnBg('lazyModule', error);
        await reloadIfReplaced();
        await untilOnline(wait);
      }
    }
  };

  /** What it exports under that name; nothing until it has been loaded. */
  const useExport = <Name extends keyof Module>(name: Name) =>
    useSyncExternalStore(subscribe, () => module?.[name]);

  return {
    load,
    get: () => module,
    useExport,

    /** One of its components, which shows nothing until somebody has loaded it. */
    view<Name extends keyof Module>(name: Name) {
      function LazyView(props: object) {
        const View = useExport(name) as ComponentType<object> | undefined;
        return View && <View {...props} />;
      }
      return LazyView as unknown as Module[Name];
    },
  };
};

/** When nobody waits for anything else. */
export const whenIdle = (run: () => void) => {
  (globalThis.requestIdleCallback ?? setTimeout)(run);
};
