/*
 * Answers the shared permission hook from the made-up phone's `access`, with no system dialog
 * involved.
 */
import { createPermissionHook } from '../permission';
import { phone } from './madeUpPhone';

export const useGalleryPermission = createPermissionHook(
  () => {
    const { access } = phone();
    const isLimited = access === 'limited';
    return {
      granted: access === 'granted' || isLimited,
      canAskAgain: access !== 'refused',
      ...(isLimited && { accessPrivileges: access }),
    };
  },
  async () => {
    // Asking changes nothing in other states: a refusal stays one, and limited access isn't
    // widened.
    if (phone().access === 'askable') phone().access = 'granted';
  },
);
