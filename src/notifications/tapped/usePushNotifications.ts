import { useEffect, useState } from 'react';

import { useAppSelector, useAppStore } from '@/store/hooks';

import { type PushNavigation, PushOpener } from './opening';

/** For the root of the app. The navigation stays the one of the first call. */
export const usePushNotifications = (navigation: PushNavigation) => {
  const store = useAppStore();
  const [opener] = useState(() => new PushOpener(store, navigation));
  const phase = useAppSelector(({ auth }) => auth.phase);
  useEffect(() => opener.listen(), [opener]);
  // What was tapped before the session was there.
  useEffect(() => void opener.openPending(), [opener, phase]);
};
