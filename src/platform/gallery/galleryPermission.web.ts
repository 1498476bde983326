import { createPermissionHook } from '../permission';
import { phone } from './madeUpPhone';

export const useGalleryPermission = createPermissionHook(
  () => {
    const { access } = phone();
    return { granted: access === 'granted', canAskAgain: access !== 'refused' };
  },
  async () => {
    if (phone().access === 'askable') phone().access = 'granted';
  },
);
