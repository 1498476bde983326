export interface BlurProps {
  /** 0 to 100. */
  intensity: number;
  tint: 'light' | 'dark';
  /** The colour shown where the system can't blur. */
  fill: string;
  /** The edge along which the blur fades out. */
  fade?: 'top' | 'bottom';
  fadeLength: number;
}
