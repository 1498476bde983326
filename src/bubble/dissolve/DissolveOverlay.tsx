import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { GlCanvas } from '@/platform/GlCanvas';

import { drawParticles, reachOf, runningTime } from './drawParticles';
import { removeDissolve, useDissolves, type DissolveJob } from './jobs';

/** Draws the particles of deleted messages above all screens. */
export const DissolveOverlay = () =>
  useDissolves().map((job) => <Dissolve key={job.key} job={job} />);

/** A phone shows a frame later than it is drawn; until then the bubble has to stay. */
const FRAMES_TO_SCREEN = 3;
/** When the canvas doesn't begin, or doesn't tell that it has finished. */
const START_LIMIT_MS = 2500;
const GRACE_MS = 120;

function Dissolve({ job }: { job: DissolveJob }) {
  const { key } = job;
  const duration = runningTime(job);
  const { x, y, width, height } = reachOf(job);
  const [hasBegun, setHasBegun] = useState(false);
  const limit = hasBegun ? duration + GRACE_MS : START_LIMIT_MS;
  useEffect(() => {
    const timer = setTimeout(() => removeDissolve(key), limit);
    return () => clearTimeout(timer);
  }, [key, limit]);

  const start = (gl: WebGL2RenderingContext) => {
    const draw = drawParticles(gl, job);
    let frames = 0;
    return (...frame: Parameters<typeof draw>) => {
      const goesOn = draw(...frame);
      if (++frames === 1) setHasBegun(true);
      if (frames === FRAMES_TO_SCREEN) job.onShown?.();
      if (!goesOn) removeDissolve(key);
      return goesOn;
    };
  };

  return (
    <View style={[styles.canvas, { left: x, top: y, width, height }]}>
      <GlCanvas start={start} onError={() => removeDissolve(key)} />
    </View>
  );
}

const styles = StyleSheet.create({ canvas: { position: 'absolute', pointerEvents: 'none' } });
