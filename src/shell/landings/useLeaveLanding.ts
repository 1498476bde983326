import { useNavigation, useRouter } from 'expo-router';

import { openAboveTabs, pushNext, TABS } from '@/navigation/openAboveTabs';
import type { Address } from '@/navigation/types';

/** Landings lie on the root stack: alone when a link started the app, above what was open otherwise. */
export const useLeaveLanding = () => {
  const router = useRouter();
  const navigation = useNavigation();

  /** Closes the landings; true when that uncovers the group. */
  const uncover = (group: '(app)' | '(auth)') => {
    const { routes } = navigation.getState()!;
    // `router.canDismiss` lags behind while a landing has only just appeared.
    if (routes.length > 1) router.dismissAll();
    return routes[0].name === group;
  };

  return {
    openFromLanding(route: Address) {
      if (uncover('(app)')) pushNext(route);
      else openAboveTabs(route);
    },

    toChats() {
      if (!uncover('(app)')) return router.replace(TABS);
      router.dismissTo(TABS);
      // The tabs may stand at another one.
      router.navigate(TABS);
    },

    /** Sign-in that is under way goes on where it was. */
    toSignIn(screen: 'phone' | 'invite' = 'phone') {
      if (!uncover('(auth)')) router.replace(`/(auth)/${screen}`);
    },
  };
};
