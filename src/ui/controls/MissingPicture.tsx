import { useEffect, useEffectEvent, useRef } from 'react';
import { View, type ImageStyle, type StyleProp, type ViewStyle } from 'react-native';

import { selectIsConnected } from '@/store/connectionSlice';
import { useAppSelector } from '@/store/hooks';

interface MissingPictureProps {
  style?: StyleProp<ImageStyle>;
  /** It may load now. */
  onReconnect: () => void;
}

/**
 * Stands where a picture couldn't be loaded. A component of its own, so that the many pictures that are there
 * don't listen to the connection.
 */
export function MissingPicture({ style, onReconnect }: MissingPictureProps) {
  const isConnected = useAppSelector(selectIsConnected);
  const wasConnected = useRef(isConnected);
  const reconnected = useEffectEvent(onReconnect);
  useEffect(() => {
    if (isConnected && !wasConnected.current) reconnected();
    wasConnected.current = isConnected;
  }, [isConnected]);
  return <View aria-hidden style={style as StyleProp<ViewStyle>} />;
}
