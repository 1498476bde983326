/** Whatever further fields the server sends are kept as they come. */
export interface User {
  id: number;
  /** Missing or empty on a stub that a look-up still has to fill. */
  name?: string;
  avatar?: string | null;
  avatarLarge?: string;
  handle?: string | null;
  phone?: string;
  isPhoneVerified?: boolean;
  career?: string | null;
}
