/*
 * Lays the recording bar or the review of a voice clip over the composer's text row, which stays
 * mounted beneath and so keeps its state. Hiding and blocking are separate: a take in another mode
 * or a review of another kind leaves the row visible but out of reach.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { DOUBLE_PRESS_MS } from '@/ui/doublePress';
import { theme } from '@/ui/theme';
import { useLingering } from '@/ui/useLingering';
import { type CaptureSession, useTakes } from '@/voice/recording/captureSession';
import { VoiceReviewBar } from '@/voice/recording/review/VoiceReviewBar';

import { RecordingBar } from './RecordingBar';

/** What is written keeps its place under a take that is recorded or reviewed. */
export function TakeOverText({
  capture,
  children,
}: {
  capture: CaptureSession;
  children: ReactNode;
}) {
  const { takes } = capture;
  // Video notes lie over the whole screen.
  const isRecording = useTakes(capture, (state) => state.isRecording && state.mode === 'voice');
  const review = useTakes(capture, (state) => state.review);
  const clip = review?.kind === 'audio' ? review : null;
  const isCovered = isRecording || clip !== null;
  const isTaken = useTakes(capture, (state) => state.isRecording || state.review !== null);
  // A second press on what has gone would reach what was below.
  const isOutOfReach = useLingering(isTaken, DOUBLE_PRESS_MS);
  // The cover comes after the row, so it is drawn above it. Keyed by the clip's uri, the review
  // bar starts afresh for another clip.
  return (
    <View style={styles.area}>
      <View style={[styles.row, isCovered && styles.hidden, isOutOfReach && styles.outOfReach]}>
        {children}
      </View>
      {isCovered && (
        <View style={styles.cover}>
          {clip ? (
            <VoiceReviewBar
              key={clip.uri}
              clip={clip}
              onSend={(window) => void takes.sendReview(window)}
              onDiscard={takes.discardReview}
            />
          ) : (
            <RecordingBar capture={capture} />
          )}
        </View>
      )}
    </View>
  );
}

/**
 * Shared by the text row and its cover, so both align their contents alike. The cover is pinned to
 * the bottom and absolute, so it grows upwards without altering the height of the area.
 */
const row = { flexDirection: 'row', alignItems: 'flex-end', gap: theme.space.sm } as const;

const styles = StyleSheet.create({
  area: { flex: 1, minWidth: 0 },
  row,
  hidden: { opacity: 0 },
  outOfReach: { pointerEvents: 'none' },
  cover: { ...row, position: 'absolute', left: 0, right: 0, bottom: 0 },
});
