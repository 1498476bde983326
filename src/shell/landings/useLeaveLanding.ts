import { useNavigation, useRouter } from 'expo-router';
import { useEffect } from 'react';

import { closeAll, openAboveTabs, TABS } from '@/navigation/openAboveTabs';
import { areTabsThere } from '@/navigation/paneSelection';
import { makeWay } from '@/ui/makingWay';

/** Landings lie on the root stack: alone when a link started the app, above what was open otherwise. */
export const useLeaveLanding = () => {
  const router = useRouter();
  const navigation = useNavigation();
  useEffect(makeWay, []);

  return {
    openFromLanding: openAboveTabs,

    toChats() {
      if (areTabsThere()) void closeAll();
      else router.replace(TABS);
    },

    /** Sign-in that is under way goes on where it was. */
    toSignIn(screen: 'phone' | 'invite' = 'phone') {
      const { routes } = navigation.getState()!;
      if (routes.length > 1) router.dismissAll();
      if (routes[0].name !== '(auth)') router.replace(`/(auth)/${screen}`);
    },
  };
};
