import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';

import { useAppDispatch } from '@/store/hooks';
import { useTheme } from '@/ui/theme';

import { CallButton } from './CallButton';
import { declineCall, hangupCall } from '../control/leaving';
import { callsActions } from '../slice';
import type { CallRecord } from '../types';

interface PhaseButtonsProps {
  call: CallRecord;
  isMinimized: boolean;
  isAnswering: boolean;
  onAnswer: () => void;
  style: StyleProp<ViewStyle>;
}

/** What can be done with a call that has no controls of its media. */
export function PhaseButtons(props: PhaseButtonsProps) {
  const { call, isMinimized, isAnswering, onAnswer, style } = props;
  const { callId, phase } = call;
  const { color } = useTheme();
  const dispatch = useAppDispatch();

  if (phase === 'ended') {
    return (
      <View style={style}>
        {/* Minimised, it lies above any screen. */}
        <View style={isMinimized && [styles.card, { backgroundColor: color.accent }]}>
          <CallButton
            icon="x"
            label="Закрыть"
            tone="neutral"
            onPress={() => dispatch(callsActions.dismissEnded({ callId }))}
          />
        </View>
      </View>
    );
  }
  // The bar ends the call, and whoever writes needs the room.
  if (isMinimized) return null;
  return (
    <View style={style}>
      {phase === 'incoming' ? (
        <>
          <CallButton
            icon="phone-off"
            label="Отклонить"
            tone="reject"
            onPress={() => void dispatch(declineCall(callId))}
          />
          <CallButton
            icon="phone"
            label="Принять"
            tone="accept"
            busy={isAnswering}
            onPress={onAnswer}
          />
        </>
      ) : (
        <CallButton
          icon="phone-off"
          label="Завершить"
          tone="reject"
          onPress={() => void dispatch(hangupCall(callId))}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { padding: 12, borderRadius: 28, boxShadow: '0 8px 24px -8px rgba(0,0,0,0.5)' },
});
