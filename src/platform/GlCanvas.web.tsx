import { useEffectEvent, useLayoutEffect, useRef } from 'react';

import type { GlCanvasProps } from './GlCanvas';

export function GlCanvas({ start, onError }: GlCanvasProps) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const begin = useEffectEvent(start);
  const fail = useEffectEvent(onError);

  useLayoutEffect(() => {
    const element = canvas.current;
    const gl = element?.getContext('webgl2', { antialias: false });
    if (!element || !gl) return fail();
    const { x, y, width, height } = element.getBoundingClientRect();
    element.width = Math.round(width * devicePixelRatio);
    element.height = Math.round(height * devicePixelRatio);
    gl.viewport(0, 0, element.width, element.height);

    const draw = begin(gl);
    let begun: number | undefined;
    let frame = 0;
    const next = (now: number) => {
      begun ??= now;
      if (draw(now - begun, { x, y, width, height })) frame = requestAnimationFrame(next);
    };
    frame = requestAnimationFrame(next);
    return () => {
      cancelAnimationFrame(frame);
      // A browser keeps only a few contexts, and closes the oldest itself.
      gl.getExtension('WEBGL_lose_context')?.loseContext();
    };
  }, []);

  return (
    <canvas
      ref={canvas}
      aria-hidden
      style={{
        position: 'absolute',
        inset: 0,
        width: '100%',
        height: '100%',
        pointerEvents: 'none',
      }}
    />
  );
}
