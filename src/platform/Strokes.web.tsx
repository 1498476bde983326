import type { StrokesProps } from './Strokes.types';

/** The package makes an object with listeners for touches of each line. */
export const Strokes = ({ width, height, lineWidth, strokes }: StrokesProps) => (
  <svg width={width} height={height} fill="none" strokeWidth={lineWidth} strokeLinecap="round">
    {strokes.map(({ path, color, opacity }, i) => (
      <path key={i} d={path} stroke={color} strokeOpacity={opacity} />
    ))}
  </svg>
);
