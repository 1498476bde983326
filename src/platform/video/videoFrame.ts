import { getThumbnailAsync } from 'expo-video-thumbnails';

export interface VideoFrame {
  /** A JPEG file, the caller's to delete. */
  uri: string;
  width: number;
  height: number;
}

/** The still picture at a position of a video, or the one that can be had next to it. */
export const videoFrame = (uri: string, timeMs: number): Promise<VideoFrame> =>
  getThumbnailAsync(uri, { time: timeMs, quality: 0.8 });
