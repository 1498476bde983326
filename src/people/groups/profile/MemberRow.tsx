import { memo } from 'react';
import { StyleSheet, View } from 'react-native';

import { Pressable } from '@/platform/Pressable';
import { useAppSelector } from '@/store/hooks';
import { Avatar, Divider } from '@/ui/controls';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

import { selectGroupRole } from '../rights';
import { CardPart } from './CardPart';

interface MemberRowProps {
  roomId: number;
  userId: number;
  /** Keeps its identity. */
  onPress: (userId: number) => void;
}

const ROLE_LABELS = { owner: 'владелец', admin: 'админ' };

export const MemberRow = memo(function MemberRow({ roomId, userId, onPress }: MemberRowProps) {
  const user = useAppSelector(({ users }) => users.entities.get(userId));
  const role = useAppSelector(selectGroupRole(roomId, userId));
  const isFirst = useAppSelector(({ chats }) => chats.members[roomId]?.[0] === userId);
  const isOwn = useAppSelector(({ auth }) => auth.userId === userId);
  const name = user?.name || 'Пользователь';
  return (
    <CardPart>
      {!isFirst && <MemberLine />}
      <Pressable
        role="button"
        disabled={isOwn}
        onPress={() => onPress(userId)}
        style={({ pressed }) => [styles.row, pressed && styles.pressed]}
      >
        <Avatar uri={user?.avatar} name={name} size={44} />
        <Text numberOfLines={1} style={styles.name}>
          {isOwn ? `${name} (вы)` : name}
        </Text>
        {role && (
          <Text variant="caption" muted>
            {ROLE_LABELS[role]}
          </Text>
        )}
      </Pressable>
    </CardPart>
  );
});

/** Between two rows, from where the names begin. */
export function MemberLine() {
  return (
    <View style={styles.line}>
      <Divider />
    </View>
  );
}

const { space } = theme;

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.md,
    minHeight: 60,
    paddingHorizontal: space.lg,
    paddingVertical: space.sm,
  },
  pressed: { opacity: 0.5 },
  name: { flex: 1 },
  line: { marginStart: space.lg + 44 + space.md },
});
