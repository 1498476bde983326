import { memo } from 'react';
import { StyleSheet } from 'react-native';

import { useAppSelector } from '@/store/hooks';
import { Avatar } from '@/ui/controls';
import { PICTURE, PictureRow } from '@/ui/controls/PictureRow';
import { Text } from '@/ui/text';

import { selectGroupRole } from '../rights';
import { CardPart } from './CardPart';

interface MemberRowProps {
  roomId: number;
  userId: number;
  /** Keeps its identity. */
  onPress: (userId: number) => void;
  /** The first one has another row above it. */
  isBelowRow: boolean;
}

const ROLE_LABELS = { owner: 'владелец', admin: 'админ' };

export const MemberRow = memo(function MemberRow(props: MemberRowProps) {
  const { roomId, userId, onPress, isBelowRow } = props;
  const user = useAppSelector(({ users }) => users.entities.get(userId));
  const role = useAppSelector(selectGroupRole(roomId, userId));
  const isFirst = useAppSelector(({ chats }) => chats.members[roomId]?.[0] === userId);
  const isOwn = useAppSelector(({ auth }) => auth.userId === userId);
  const name = user?.name || 'Пользователь';
  return (
    <CardPart>
      <PictureRow
        picture={<Avatar uri={user?.avatar} name={name} size={PICTURE} />}
        onPress={() => onPress(userId)}
        disabled={isOwn}
        divided={!isFirst || isBelowRow}
      >
        <Text numberOfLines={1} style={styles.name}>
          {isOwn ? `${name} (вы)` : name}
        </Text>
        {role && (
          <Text variant="caption" muted>
            {ROLE_LABELS[role]}
          </Text>
        )}
      </PictureRow>
    </CardPart>
  );
});

const styles = StyleSheet.create({ name: { flex: 1 } });
