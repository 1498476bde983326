import type { ReactNode } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';

import type { CallConnQuality } from '../room/quality';

export type TileState =
  'live' | 'connecting' | 'reconnecting' | 'unavailable' | 'left' | 'no-permission' | 'error';

export interface CallParticipantTileProps {
  name: string;
  avatarUri?: string | null;
  /** The live picture, which fills the tile. */
  video?: ReactNode;
  micEnabled: boolean;
  /** Absent in an audio call. */
  cameraOn?: boolean;
  speaking?: boolean;
  pinned?: boolean;
  /** A moderator shows this participant to everyone. */
  spotlighted?: boolean;
  quality?: CallConnQuality;
  state?: TileState;
  width: number;
  height: number;
  /** How much further the marks keep from the upper and the lower edge. */
  contentInset?: { top: number; bottom: number };
  style?: StyleProp<ViewStyle>;
  onPress?: () => void;
  onDoublePress?: () => void;
  onLongPress?: () => void;
}

/** One participant of a call: the live picture, or the avatar, and what there is to know about them. */
export function CallParticipantTile({ video, width, height, style }: CallParticipantTileProps) {
  return <View style={[styles.tile, { width, height }, style]}>{video}</View>;
}

const styles = StyleSheet.create({ tile: { overflow: 'hidden' } });
