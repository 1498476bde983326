import { useState } from 'react';
import { View } from 'react-native';

import { captureImageError } from '@/lib/clientLog';
import type { Size } from '@/lib/geometry';
import { Picture } from '@/platform/Picture';
import { Pressable } from '@/platform/Pressable';
import { normalizeImageUri } from '@/ui/format/imageUri';
import { LONG_PRESS_DELAY_MS, useTapUnlessLongPress } from '@/ui/longPress';
import { useTheme } from '@/ui/theme';

export interface MessageImageProps {
  uri: string;
  size: Size;
  onPress?: () => void;
  onLongPress?: () => void;
  /** It reaches the edges of its bubble, which has the corners. */
  flush?: boolean;
  fit?: 'cover' | 'contain';
  accessibilityLabel?: string;
}

/** What only its message's menu can be opened from belongs to the message. */
export const A_PICTURE = { role: 'img', accessible: false, tabIndex: -1 } as const;

export function MessageImage({
  uri,
  size,
  onPress,
  onLongPress,
  flush = false,
  fit = 'cover',
  accessibilityLabel = 'Открыть фото',
}: MessageImageProps) {
  const { color, radius } = useTheme();
  const press = useTapUnlessLongPress(onPress, onLongPress);
  const [failed, setFailed] = useState<string | null>(null);
  const address = normalizeImageUri(uri);
  if (!address) return null;

  const box = {
    ...size,
    // A quote on a narrow phone has less room.
    maxWidth: '100%',
    backgroundColor: color.border,
    borderRadius: flush ? 0 : radius.md,
  } as const;
  const onError = (reason: unknown) => {
    setFailed(address);
    captureImageError('message', address, reason);
  };
  const picture =
    failed === address ? (
      <View style={box} />
    ) : (
      <Picture uri={address} onError={onError} style={[box, { objectFit: fit }]} />
    );
  if (!onPress && !onLongPress) return picture;
  return (
    <Pressable
      {...press}
      delayLongPress={LONG_PRESS_DELAY_MS}
      {...(onPress
        ? { accessibilityRole: 'imagebutton', accessibilityLabel }
        : { ...A_PICTURE, accessibilityLabel: 'Фото' })}
    >
      {picture}
    </Pressable>
  );
}
