import { useCallback, useEffect, useRef, useState } from 'react';
import { AppState } from 'react-native';

export interface Permission {
  granted: boolean;
  /** When this is false, only the system's settings can change it. */
  canAskAgain: boolean;
  /** For the gallery: "limited" while the user shows the app only some of the photos. Asking again offers the others. */
  accessPrivileges?: 'all' | 'limited' | 'none';
}

/** A hook that knows a permission, also after the user has changed it in the system's settings. */
export const createPermissionHook = (
  read: () => Permission | Promise<Permission>,
  request: () => Promise<unknown>,
) =>
  function usePermission(): [state: Permission | undefined, ask: () => Promise<Permission>] {
    const [state, setState] = useState<Permission>();
    const latestLook = useRef(0);

    const look = useCallback(async () => {
      const mine = ++latestLook.current;
      const found = await read();
      if (mine === latestLook.current) setState(found);
      return found;
    }, []);

    useEffect(() => {
      void look();
      const listener = AppState.addEventListener('change', (appState) => {
        if (appState === 'active') void look();
      });
      return () => listener.remove();
    }, [look]);

    const ask = useCallback(async () => {
      // A refusal is no failure here: the state tells of it.
      await request().catch(() => {});
      return look();
    }, [look]);

    return [state, ask];
  };
