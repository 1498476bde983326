/*
 * Picks the small icon that tells how far a message has come and draws it in a fixed box. A failed
 * message comes first, then a pending one, and just after those do the chat and the read state
 * count, so a self chat shows nothing once sending is over.
 */
import { StyleSheet } from 'react-native';

import type { Message } from '@/messages/types';
import { Ionicon, type IoniconName } from '@/ui/controls';
import type { ThemeColorName } from '@/ui/theme';

export const STATUS_WIDTH = 19;

interface Status {
  label: string;
  name: IoniconName;
  size: number;
  color: ThemeColorName;
}

type Ground = 'bubble' | 'media' | 'card';

const MUTED = { bubble: 'onBubbleMineMuted', media: 'onMediaMuted', card: 'textMuted' } as const;

const statusOf = (message: Message, selfChat: boolean, ground: Ground): Status | null => {
  const muted = MUTED[ground];
  if (message.failed)
    return { label: 'Не отправлено', name: 'alert-circle', size: 15, color: 'danger' };
  if (message.pending)
    return { label: 'Отправляется', name: 'time-outline', size: 13, color: muted };
  if (selfChat) return null;
  if (message.unread) return { label: 'Отправлено', name: 'checkmark', size: 16, color: muted };
  return {
    label: 'Прочитано',
    name: 'checkmark-done',
    size: 16,
    color: ground === 'media' ? 'onMedia' : 'bubbleMineAccent',
  };
};

/**
 * Must agree with the cases where `statusOf` gives null: a self chat message that is neither
 * pending nor failed.
 */
export const hasStatus = ({ pending, failed }: Message, selfChat: boolean) =>
  !selfChat || pending === true || failed === true;

interface StatusIconProps {
  message: Message;
  selfChat?: boolean;
  /** What it stands on. */
  ground?: Ground;
}

/** How far an own message has come. */
export function StatusIcon({ message, selfChat = false, ground = 'bubble' }: StatusIconProps) {
  const status = statusOf(message, selfChat, ground);
  return status && <Ionicon {...status} style={styles.box} />;
}

/**
 * The margin and the box fill the exported width: 3 + 16 = 19.
 */
const styles = StyleSheet.create({
  box: { width: 16, height: 16, lineHeight: 16, marginLeft: STATUS_WIDTH - 16 },
});
