/** Whatever further fields the server sends are kept as they come. */
export interface User {
  id: number;
  /** Missing or empty on a stub that a look-up still has to fill. */
  name?: string | null;
  avatar?: string | null;
  avatarLarge?: string | null;
  handle?: string | null;
  phone?: string | null;
  isPhoneVerified?: boolean | null;
  career?: string | null;
}

/** A row of a search for people. */
export interface UserSearchHit {
  /** A bot's when `kind` says so. */
  id: number;
  display_name: string;
  first_name: string;
  last_name: string;
  photo_small: string;
  handle?: string | null;
  /** Unix seconds, milliseconds or the text of a date. */
  joined_date?: number | string;
  isAuthenticAccount?: boolean;
  kind?: 'bot';
}
