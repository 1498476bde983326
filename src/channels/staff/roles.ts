import type { ChannelRole } from '../types';

export const ROLE_LABELS: Record<ChannelRole, string> = {
  owner: 'Владелец',
  admin: 'Администратор',
  staff: 'Модератор',
};

/** Whether somebody with the one role may change, or take away, the other. */
export const mayChangeRole = (own: ChannelRole | null, other: ChannelRole) =>
  (own === 'owner' && other !== 'owner') || (own === 'admin' && other === 'staff');
