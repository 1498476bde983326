import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { Icon } from '@/ui/controls';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

import { qualityLabel } from './quality';
import { useCallDiagnostics } from './useCallDiagnostics';
import { usePublishWatch } from './usePublishWatch';
import { useTopBarHeight } from '../../stage/chromePadding';
import type { CallMedia } from '../../types';

interface CallNoticeProps {
  callId: string;
  media: CallMedia;
  systemUi: boolean;
  over: keyof typeof TOP | 'portrait';
}

/** Clear of what lies there: the bar of the call, or what the corners of a tile below the name say. */
const TOP = { app: 52, pictures: 56 };
const CONTROLS_HEIGHT = 112;

/** Says when the user is hard to hear. Also over the rest of the app, while the call is minimised. */
export function CallNotice({ callId, media, systemUi, over }: CallNoticeProps) {
  const insets = useSafeAreaInsets();
  const nameHeight = useTopBarHeight();
  const quality = useCallDiagnostics(callId, media, systemUi);
  const notice = usePublishWatch(callId, media);
  const text = notice ?? qualityLabel(quality);
  if (text === null) return null;
  const place =
    over === 'portrait'
      ? { bottom: insets.bottom + CONTROLS_HEIGHT }
      : { top: insets.top + TOP[over] + (over === 'pictures' ? nameHeight : 0) };
  return (
    <View style={[styles.place, place]}>
      <View role="status" style={styles.pill}>
        <Icon name={notice ? 'alert-triangle' : 'wifi-off'} size={14} color="onMedia" />
        <Text variant="caption" weight="semibold" color="onMedia">
          {text}
        </Text>
      </View>
    </View>
  );
}

const { color, radius, space } = theme;

const styles = StyleSheet.create({
  place: { position: 'absolute', left: 0, right: 0, alignItems: 'center', pointerEvents: 'none' },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: space.md,
    paddingVertical: 4,
    borderRadius: radius.full,
    backgroundColor: color.callStage,
  },
});
