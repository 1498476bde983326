import type { Ref } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export interface TakenPhoto {
  uri: string;
  /** As the sensor has it: `orientation`, by the EXIF standard, may turn it. */
  width: number;
  height: number;
  orientation?: number;
}

/** It belongs to whoever began it, not to the view: it can still be stopped when that has gone. */
export interface Recording {
  /**
   * The file's address once the recording has ended, whoever or whatever ended it; nothing when nothing
   * was recorded.
   */
  finished: Promise<string | undefined>;
  stop: () => void;
}

export interface RecordingOptions {
  maxSeconds: number;
  /** Of a note's square frame, in pixels. Phones keep the shape of the camera's picture. */
  side?: number;
}

export interface CameraHandle {
  takePhoto: () => Promise<TakenPhoto>;
  /** Without sound where the microphone isn't allowed; only a note needs it. */
  record: (options: RecordingOptions) => Promise<Recording>;
}

export interface CameraViewProps {
  ref?: Ref<CameraHandle>;
  /** The camera's light is on only while this holds and the view is there. */
  isActive: boolean;
  facing: 'back' | 'front';
  /** "note" is a small video that goes on when `facing` changes. */
  mode: 'picture' | 'video' | 'note';
  /** For photos. */
  flash?: boolean;
  /** Burns all the time. */
  torch?: boolean;
  /** Photos and videos can be taken from now on. */
  onReady?: () => void;
  onError?: (error: unknown) => void;
  style?: StyleProp<ViewStyle>;
}
