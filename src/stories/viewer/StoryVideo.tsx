import { useEffect, useEffectEvent, useLayoutEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { VideoPlayer } from '@/platform/video/VideoPlayer';
import { useAppDispatch } from '@/store/hooks';
import { recoverAudioSession } from '@/voice/audioSession';
import { audioPlaybackActions } from '@/voice/playback/slice';

import { Wait } from './Wait';

interface StoryVideoProps {
  uri: string;
  paused: boolean;
  onReady: (isReady: boolean) => void;
}

/** Lies over its poster, which can be seen until the video's first picture is there. */
export function StoryVideo({ uri, paused, onReady }: StoryVideoProps) {
  const [isReady, setReady] = useState(false);
  useSoundToItself();
  const leave = useEffectEvent(() => onReady(false));
  useEffect(() => () => leave(), []);
  return (
    <View style={styles.fill}>
      <VideoPlayer
        uri={uri}
        fit="contain"
        isPlaying={!paused}
        onStatus={(status) => {
          setReady(status === 'ready');
          onReady(status === 'ready');
        }}
        style={styles.video}
      />
      {!isReady && <Wait />}
    </View>
  );
}

/** A voice message that plays is silenced, and the phone's sound is put back afterwards. */
const useSoundToItself = () => {
  const dispatch = useAppDispatch();
  // The video begins in an effect, which comes later.
  useLayoutEffect(() => void dispatch(audioPlaybackActions.setPlaying(null)), [dispatch]);
  useEffect(() => () => void recoverAudioSession(), []);
};

const styles = StyleSheet.create({
  fill: StyleSheet.absoluteFill,
  video: { ...StyleSheet.absoluteFill, width: '100%', height: '100%' },
});
