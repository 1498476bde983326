/*
 * Writes the line that says where a forward came from and, if there is an id to go to, makes it a
 * button. A channel takes precedence over a user in the text, the spoken label and the target, so
 * the three agree.
 */
import type { ForwardQuote } from '@/messages/forwards';
import { useOpenChannelFeed, useOpenProfile } from '@/navigation/openFunctions';
import { Pressable } from '@/platform/Pressable';
import { useAppSelector } from '@/store/hooks';
import { Text } from '@/ui/text';

import { inkOf } from '../ink';
import { nameSeen } from '../nameSeen';

/**
 * The line is only one caption high; this widens the area that takes a touch without moving the
 * layout.
 */
const TOUCH_ROOM = { top: 12, bottom: 12, left: 8, right: 8 };

/** Where a forwarded message comes from. */
export function ForwardHeader({ f, mine }: { f: ForwardQuote; mine: boolean }) {
  const known = useAppSelector(({ users }) => users.entities.get(f.userId ?? 0)?.name);
  const openProfile = useOpenProfile();
  const openChannel = useOpenChannelFeed();
  const { channel, userId } = f;
  const name = nameSeen(known, f.name);

  // A channel without a title gives «Переслано из канала», a user named «Анна» gives «Переслано от
  // Анна», and with neither the line is just «Переслано».
  const source = channel ? ` из ${channel.title ?? 'канала'}` : name ? ` от ${name}` : '';
  const line = (
    <Text variant="caption" weight="bold" color={inkOf(mine).accent} numberOfLines={1}>
      {`Переслано${source}`}
    </Text>
  );
  // An id of 0 counts as missing too. The name may still show, but can't be pressed.
  if (!channel && !userId) return line;

  const open = () => {
    if (channel) openChannel(channel.id);
    else if (userId) openProfile(userId);
  };
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={
        channel ? labelOf('Открыть канал', channel.title) : labelOf('Открыть профиль', name)
      }
      hitSlop={TOUCH_ROOM}
      onPress={open}
    >
      {line}
    </Pressable>
  );
}

const labelOf = (action: string, name: string | null) => (name ? `${action} ${name}` : action);
