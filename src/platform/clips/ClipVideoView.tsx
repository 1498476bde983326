import { VideoView, type VideoPlayer } from 'expo-video';
import type { StyleProp, ViewStyle } from 'react-native';

interface ClipVideoViewProps {
  player: VideoPlayer;
  style: StyleProp<ViewStyle>;
}

/** Where the one player of video notes is seen. The clip goes on when another of these takes its place. */
export const ClipVideoView = ({ player, style }: ClipVideoViewProps) => (
  <VideoView
    player={player}
    contentFit="cover"
    nativeControls={false}
    // The other kind is neither clipped to a circle nor moved with what lies around it.
    surfaceType="textureView"
    useExoShutter={false}
    style={style}
  />
);
