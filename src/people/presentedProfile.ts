import type { User } from './types';

/** The name and photo to show. A profile that nobody has filled in yet shows neither of the account's own. */
export const presentedProfile = (isFresh: boolean, user?: User, fallbackName = 'Профиль') =>
  isFresh
    ? { name: 'Без имени', photo: null }
    : {
        name: user?.name ?? fallbackName,
        photo: user?.avatarLarge ?? user?.avatar ?? null,
      };
