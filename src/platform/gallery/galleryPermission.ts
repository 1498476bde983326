import {
  getPermissionsAsync,
  requestPermissionsAsync,
  type GranularPermission,
} from 'expo-media-library/legacy';

import { createPermissionHook } from '../permission';

/** Both also where only photos are picked: the user is asked once. */
const GALLERY_GRANULAR_PERMISSIONS: GranularPermission[] = ['photo', 'video'];

export const useGalleryPermission = createPermissionHook(
  () => getPermissionsAsync(false, GALLERY_GRANULAR_PERMISSIONS),
  () => requestPermissionsAsync(false, GALLERY_GRANULAR_PERMISSIONS),
);
