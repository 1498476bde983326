import { GLView } from 'expo-gl';
import { useEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';

import type { Rect } from '@/lib/geometry';

import { measureView } from './measureView';

/** Draws a frame, given the time since the first one. False when it was the last. */
export type DrawFrame = (ms: number, canvas: Rect) => boolean;

export interface GlCanvasProps {
  start: (gl: WebGL2RenderingContext) => DrawFrame;
  /** The device can't draw this way. */
  onError: () => void;
}

/** A clear canvas over all of its parent. What is drawn gets the canvas's place in the window. */
export function GlCanvas({ start }: GlCanvasProps) {
  const view = useRef<View>(null);
  const place = useRef<Rect>(undefined);
  const frame = useRef(0);
  useEffect(() => () => cancelAnimationFrame(frame.current), []);

  return (
    <View
      ref={view}
      style={styles.fill}
      onLayout={() =>
        measureView(view.current, (rect) => {
          place.current = rect;
        })
      }
    >
      <GLView
        style={styles.fill}
        onContextCreate={(gl) => {
          const draw = start(gl);
          let begun: number | undefined;
          const next = (now: number) => {
            let goesOn = true;
            if (place.current) {
              begun ??= now;
              gl.viewport(0, 0, gl.drawingBufferWidth, gl.drawingBufferHeight);
              goesOn = draw(now - begun, place.current);
              gl.endFrameEXP();
            }
            if (goesOn) frame.current = requestAnimationFrame(next);
          };
          frame.current = requestAnimationFrame(next);
        }}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
});
