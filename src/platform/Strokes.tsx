import Svg, { Path } from 'react-native-svg';

import type { StrokesProps } from './Strokes.types';

/** Lines with round ends. */
export const Strokes = ({ width, height, lineWidth, strokes }: StrokesProps) => (
  <Svg width={width} height={height}>
    {strokes.map(({ path, color, opacity }, i) => (
      <Path
        key={i}
        d={path}
        stroke={color}
        strokeOpacity={opacity}
        strokeWidth={lineWidth}
        strokeLinecap="round"
      />
    ))}
  </Svg>
);
