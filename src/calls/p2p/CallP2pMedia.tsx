import { View } from 'react-native';

import { CallButton } from '../overlay/CallButton';
import type { CallP2pMediaProps } from '../overlay/mediaProps';

export function CallP2pMedia({ minimized, bottomHostStyle, onHangup }: CallP2pMediaProps) {
  if (minimized) return null;
  return (
    <View style={bottomHostStyle}>
      <CallButton icon="phone-off" label="Завершить" tone="reject" onPress={onHangup} />
    </View>
  );
}
