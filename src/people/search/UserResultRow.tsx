/*
 * Turns a found user into a generic result row: picture, title and account mark come from the
 * user, the remaining props pass through as they are.
 */
import { memo, type ReactNode } from 'react';

import { Avatar } from '@/ui/controls';

import type { UserSearchHit } from '../types';
import { RESULT_PICTURE, ResultRow } from './ResultRow';

interface UserResultRowProps {
  user: UserSearchHit;
  subtitle?: string | null;
  /** Stands at the end. */
  trailing?: ReactNode;
  /**
   * Receives the user, so one function can serve a whole list and memo can skip unchanged rows.
   */
  onPress: (user: UserSearchHit) => void;
  disabled?: boolean;
}

/** A person or bot that a search found. */
export const UserResultRow = memo(function UserResultRow({
  user,
  onPress,
  ...row
}: UserResultRowProps) {
  const { display_name: name, photo_small: photo, isAuthenticAccount } = user;
  return (
    <ResultRow
      picture={<Avatar uri={photo} name={name} size={RESULT_PICTURE} />}
      title={name}
      verified={isAuthenticAccount}
      onPress={() => onPress(user)}
      {...row}
    />
  );
});
