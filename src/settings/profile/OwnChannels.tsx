import { StyleSheet, View } from 'react-native';

import type { Channel } from '@/channels/types';
import { useOpenChannelFeed } from '@/navigation/openFunctions';
import { Pressable } from '@/platform/Pressable';
import { useAppSelector } from '@/store/hooks';
import { Card } from '@/ui/cards';
import { Avatar, Icon } from '@/ui/controls';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

const ROLES = new Map<Channel['role'], string>([
  ['owner', 'владелец'],
  ['admin', 'администратор'],
]);

/** The channels that the user owns or administers. */
export function OwnChannels() {
  const styles = useThemedStyles(createStyles);
  const openFeed = useOpenChannelFeed();
  const channels = useAppSelector((state) => state.channels.channels);
  const own = channels.filter(({ role }) => ROLES.has(role));
  if (!own.length) return null;
  return (
    <Card title="КАНАЛЫ">
      {own.map(({ id, title, avatar, role }, place) => (
        <Pressable
          key={id}
          role="button"
          accessibilityLabel={`Открыть канал ${title}`}
          onPress={() => openFeed(id)}
          style={({ pressed }) => [styles.row, pressed && styles.pressed]}
        >
          <Avatar uri={avatar} name={title} size={36} />
          <View style={[styles.content, place > 0 && styles.divided]}>
            <View style={styles.texts}>
              <Text numberOfLines={1}>{title}</Text>
              <Text variant="preview" muted>
                {ROLES.get(role)}
              </Text>
            </View>
            <Icon name="chevron-right" size={18} color="textMuted" />
          </View>
        </Pressable>
      ))}
    </Card>
  );
}

const createStyles = ({ color, space }: ThemeTokens) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: space.md, paddingStart: space.lg },
    pressed: { backgroundColor: color.overlay },
    content: {
      flex: 1,
      minHeight: 60,
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.sm,
      paddingVertical: space.sm,
      paddingEnd: space.lg,
    },
    divided: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: color.border },
    texts: { flex: 1 },
  });
