export type ChannelRole = 'owner' | 'admin' | 'staff';

/** One record for both the entry of the user's own list and a single channel's information. */
export interface Channel {
  id: number;
  title: string;
  description: string;
  avatar: string;
  /** Missing: they are. */
  commentsAllowed?: boolean;
  stickyPostId: number | null;
  /** The signed-in user's own; null for a plain reader. */
  role: ChannelRole | null;
  handle?: string;
  /** Only in a single channel's information, like the next one. */
  isSubscribed?: boolean;
  subscriberCount?: number;
}

export interface ChannelRoleEntry {
  userId: number;
  role: ChannelRole;
}
