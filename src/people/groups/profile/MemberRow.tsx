/*
 * Draws one member of a group from nothing but ids, looking up the person, the role and the place
 * in the list itself. Rows are memoised and select small values, so a change to one member needn't
 * redraw the others.
 */
import { memo } from 'react';

import { PersonRow } from '@/people/PersonRow';
import { useAppSelector } from '@/store/hooks';
import { CardPart } from '@/ui/cards';

import { selectGroupRole } from '../rights';

interface MemberRowProps {
  roomId: number;
  userId: number;
  /** Keeps its identity. */
  onPress: (userId: number) => void;
  /** The first one has another row above it. */
  isBelowRow: boolean;
}

/**
 * Plain members have the role null and get no label.
 */
const ROLE_LABELS = { owner: 'владелец', admin: 'админ' };

export const MemberRow = memo(function MemberRow(props: MemberRowProps) {
  const { roomId, userId, onPress, isBelowRow } = props;
  const user = useAppSelector(({ users }) => users.entities.get(userId));
  const role = useAppSelector(selectGroupRole(roomId, userId));
  // Selects a boolean, not the list, so a page that is added at the end doesn't redraw the rows
  // before it.
  const isFirst = useAppSelector(({ chats }) => chats.members[roomId]?.[0] === userId);
  // The top row of the card has no line above it; all others do.
  const isTop = isFirst && !isBelowRow;
  const isOwn = useAppSelector(({ auth }) => auth.userId === userId);
  return (
    <CardPart end={isTop ? 'top' : undefined}>
      <PersonRow
        photo={user?.avatar}
        name={user?.name || 'Пользователь'}
        isOwn={isOwn}
        role={role ? ROLE_LABELS[role] : undefined}
        onPress={() => onPress(userId)}
        disabled={isOwn}
        divided={!isTop}
      />
    </CardPart>
  );
});
