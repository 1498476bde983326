import { View } from 'react-native';

import { CallButton } from '../overlay/CallButton';
import type { CallLiveMediaProps } from '../overlay/mediaProps';

export function CallLiveMedia({ minimized, bottomHostStyle, onHangup }: CallLiveMediaProps) {
  if (minimized) return null;
  return (
    <View style={bottomHostStyle}>
      <CallButton icon="phone-off" label="Завершить" tone="reject" onPress={onHangup} />
    </View>
  );
}
