/*
 * Gathers what is shown of the signed-in user: name, photo, a line with phone and username, and
 * the photo carousel. When a connection and a user id are there, it refreshes the username and the
 * user, and the values then follow from the store.
 */
import { useEffect } from 'react';

import { loadMyUsername } from '@/people/handles/requests';
import { presentedProfile } from '@/people/photos/presentedProfile';
import { useProfilePhotoCarousel } from '@/people/photos/useProfilePhotoCarousel';
import { useProfilePhotos } from '@/people/photos/useProfilePhotos';
import { getUsers } from '@/people/requests';
import { recheckFreshProfile } from '@/session/onboarding';
import { formatAsYouType } from '@/session/phoneNumber';
import { selectAuth } from '@/session/selectors';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { normalizeImageUri } from '@/ui/format/imageUri';

/** Who is signed in, and their photos. The phone number is known only until the app is started anew. */
export const useOwnProfile = () => {
  const dispatch = useAppDispatch();
  const { userId, phone, handle, freshProfile } = useAppSelector(selectAuth);
  const isConnected = useAppSelector(selectIsConnected);
  // Hooks can't be skipped, so with nobody signed in the lookup goes on with id 0, and canEdit
  // below is false.
  const user = useAppSelector(({ users }) => users.entities.get(userId ?? 0));

  useEffect(() => {
    if (!isConnected || userId === null) return;
    void dispatch(loadMyUsername());
    // The recheck waits for the user to be fetched, so that it runs after the request rather than
    // beside it.
    void dispatch(getUsers([userId])).then(() => dispatch(recheckFreshProfile()));
  }, [isConnected, userId, dispatch]);

  // The name and photo depend on freshProfile as well as on the user, so take them from here
  // rather than from user.
  const { name, photo } = presentedProfile(freshProfile, user);
  const target = { targetType: 'user', id: userId ?? 0 } as const;
  const carousel = useProfilePhotoCarousel({
    ...target,
    canEdit: userId !== null,
    currentPhoto: normalizeImageUri(photo),
    seedRaw: photo,
    photos: useProfilePhotos(target),
  });

  return {
    name,
    photo,
    /** None until somebody has filled in the profile. */
    initialsOf: freshProfile ? undefined : user?.name,
    subtitle: [phone && formatAsYouType(phone), handle && `@${handle}`].filter(Boolean).join(' · '),
    carousel,
  };
};
