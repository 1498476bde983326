/*
 * Turns a path that the system opens the app with into one for the router.
 */
import type { NativeIntent } from 'expo-router';

import { pathFromOutside } from '@/shell/landings/fromOutside';

export const redirectSystemPath: NativeIntent['redirectSystemPath'] = ({ path, initial }) =>
  pathFromOutside(path, initial);
