import type { ReactNode } from 'react';
import { View } from 'react-native';

import type { TrackRef } from '../room/client';

export interface CallScreenShareStageProps {
  track: TrackRef;
  /** Of the picture; the strip lies beside or below it. */
  width: number;
  height: number;
  sources: readonly { id: string; name: string }[];
  activeId: string;
  onPick: (sourceId: string) => void;
  /** The participants, small. */
  strip: ReactNode;
  expanded: boolean;
  railCollapsed: boolean;
  onToggleRail: () => void;
  isOwnShare: boolean;
}

/** A screen that somebody shows to the call. */
export const CallScreenShareStage = ({ width, height, strip }: CallScreenShareStageProps) => (
  <View style={{ width, height }}>{strip}</View>
);
