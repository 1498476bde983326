export interface Stroke {
  /** As in the `d` of an SVG path. */
  path: string;
  color: string;
  opacity?: number;
}

export interface StrokesProps {
  width: number;
  height: number;
  lineWidth: number;
  strokes: Stroke[];
}
