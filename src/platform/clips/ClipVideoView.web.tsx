/*
 * Shows a player by moving its video element into the mounted view. When that view goes, the
 * element is parked in a hidden corner of the page, so it never leaves the document and can go on
 * playing.
 */
import { useLayoutEffect, useRef } from 'react';
import { View, type StyleProp, type ViewStyle } from 'react-native';

interface ClipVideoViewProps {
  player: HTMLVideoElement;
  style: StyleProp<ViewStyle>;
}

/** The player's own element, which moves here. */
export function ClipVideoView({ player, style }: ClipVideoViewProps) {
  const place = useRef<View>(null);
  useLayoutEffect(() => {
    const element = place.current as unknown as HTMLElement;
    Object.assign(player.style, FILL);
    element.append(player);
    return () => {
      // Another view may have taken the element already, and must keep it.
      if (player.parentElement === element) store(player);
    };
  }, [player]);
  return <View ref={place} style={style} />;
}

const FILL = { display: 'block', width: '100%', height: '100%', objectFit: 'cover' };

let storage: HTMLElement | undefined;

/** A browser pauses a video that leaves the page. */
const store = (player: HTMLVideoElement) => {
  if (!storage) {
    storage = document.createElement('div');
    // Keeps focus and clicks away from the parked video.
    storage.inert = true;
    storage.style.cssText = 'position:fixed;width:1px;height:1px;overflow:hidden;opacity:0';
    document.body.append(storage);
  }
  storage.append(player);
};
