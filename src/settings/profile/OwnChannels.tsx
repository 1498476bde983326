/*
 * Lists those of the user's channels in which they have a leading role, and opens a channel's feed
 * when its line is pressed. It only reads the store; the loading is started by useProfileEditor.
 * Without such a channel the whole card is left out.
 */
import type { Channel } from '@/channels/types';
import { useOpenChannelFeed } from '@/navigation/openFunctions';
import { useAppSelector } from '@/store/hooks';
import { Card, CardLine } from '@/ui/cards';
import { Avatar } from '@/ui/controls';

/**
 * Serves as both filter and label: a role that is added here makes its channels appear, with this
 * text as the detail.
 */
const ROLES = new Map<Channel['role'], string>([
  ['owner', 'владелец'],
  ['admin', 'администратор'],
]);

/** The channels that the user owns or administers. */
export function OwnChannels() {
  const openFeed = useOpenChannelFeed();
  const channels = useAppSelector((state) => state.channels.channels);
  const own = channels.filter(({ role }) => ROLES.has(role));
  if (!own.length) return null;
  return (
    <Card title="КАНАЛЫ">
      {own.map(({ id, title, avatar, role }, place) => (
        <CardLine
          key={id}
          picture={<Avatar uri={avatar} name={title} size={40} />}
          text={title}
          detail={ROLES.get(role)}
          accessibilityLabel={`Открыть канал ${title}`}
          onPress={() => openFeed(id)}
          divided={place > 0}
          leads
        />
      ))}
    </Card>
  );
}
