import { Image, StyleSheet } from 'react-native';

import { useTheme } from '../theme';

const tiles = {
  light: require('../../../assets/chat_bg_light.png'),
  dark: require('../../../assets/chat_bg_dark.png'),
};

/** What conversations are drawn on. Fills its parent. */
export function ChatWallpaper() {
  const { scheme, color } = useTheme();
  return (
    <Image
      aria-hidden
      source={tiles[scheme]}
      resizeMode="repeat"
      // Android would fade it in.
      fadeDuration={0}
      // Until the picture is there.
      style={[styles.fill, { backgroundColor: color.chatBg }]}
    />
  );
}

const styles = StyleSheet.create({
  // An absolute place alone leaves an image at its own size.
  fill: { ...StyleSheet.absoluteFill, width: '100%', height: '100%' },
});
