import type { User } from '@/people/types';

/** The name and photo to show. A profile that nobody has filled in yet shows neither of the account's own. */
export const presentedProfile = (isFresh: boolean, user?: User, fallback = 'Профиль') =>
  isFresh
    ? { name: 'Без имени', photo: null }
    : { name: user?.name ?? fallback, photo: user?.avatarLarge || user?.avatar || null };
