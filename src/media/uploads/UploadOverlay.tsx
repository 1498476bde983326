import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { cancelPendingMedia } from '@/messages/outbox/cancelPendingMedia';
import { Pressable } from '@/platform/Pressable';
import type { ChatKey } from '@/store/chatKey';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { Ionicon, type IoniconName } from '@/ui/controls';
import { useKeyboardSafeSheet } from '@/ui/sheet';
import { Text } from '@/ui/text';
import { theme, useTheme } from '@/ui/theme';

import { assetOf } from './assets';
import { checkAssetSize } from './limits';
import { percentOf } from './rules';
import { retryUpload } from './thunks';
import type { UploadKind } from './types';

interface UploadState {
  /** 0 to 1. */
  progress: number;
  failed: boolean;
  onCancel: () => void;
  onRetry: () => void;
}

interface UploadOverlayProps {
  state: UploadState;
  /** Two buttons of the usual size don't fit. */
  isNarrow?: boolean;
  /** Not for the circle's sake, which clips it, but because browsers forget that at times. */
  isRound?: boolean;
}

/** How far an upload has come, and what can be done about it. */
function UploadOverlay({ state, isNarrow = false, isRound }: UploadOverlayProps) {
  const { color } = useTheme();
  const { progress, failed, onCancel, onRetry } = state;
  return (
    <View style={[styles.veil, isRound && styles.round, { backgroundColor: color.scrimControl }]}>
      <View style={styles.buttons}>
        {failed && (
          <RoundButton
            icon="refresh"
            size={20}
            label="Повторить загрузку"
            isNarrow={isNarrow}
            onPress={onRetry}
          />
        )}
        <RoundButton
          icon="close"
          size={22}
          label={failed ? 'Убрать не загруженное' : 'Отменить загрузку'}
          isNarrow={isNarrow}
          onPress={onCancel}
        />
      </View>
      <Text
        variant="caption"
        size={11}
        color="onMedia"
        // Bright photos shine through the veil.
        style={[styles.caption, { textShadowColor: color.scrim, textShadowRadius: 4 }]}
      >
        {failed ? 'Не загрузилось' : `${percentOf(progress)}%`}
      </Text>
    </View>
  );
}

interface RoundButtonProps {
  icon: IoniconName;
  size: number;
  label: string;
  isNarrow: boolean;
  onPress: () => void;
}

function RoundButton({ icon, size, label, isNarrow, onPress }: RoundButtonProps) {
  const { color } = useTheme();
  const side = isNarrow ? 30 : 40;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      hitSlop={isNarrow ? 3 : 8}
      onPress={onPress}
      style={[
        styles.button,
        { width: side, height: side, borderRadius: side / 2, backgroundColor: color.scrim },
      ]}
    >
      <Ionicon name={icon} size={isNarrow ? 18 : size} color="onMedia" />
    </Pressable>
  );
}

interface MediaUploadOverlayProps extends Pick<UploadOverlayProps, 'isNarrow'> {
  chatKey?: ChatKey;
  clientKey?: string;
  /** Of the message that carries it. */
  clientId?: string;
  /** Names the upload of a message that has only one of the kind. */
  kind?: UploadKind;
  /** Stands there when nothing is uploaded. */
  children?: ReactNode;
}

/** The same for an upload that is under way. */
export function MediaUploadOverlay(props: MediaUploadOverlayProps) {
  const { chatKey, clientKey, clientId, kind, children = null } = props;
  const dispatch = useAppDispatch();
  const show = useKeyboardSafeSheet();
  const upload = useAppSelector(({ uploads }) =>
    uploads.byChat[chatKey ?? '']?.find((item) =>
      clientKey
        ? item.clientKey === clientKey
        : clientId && item.committedTo === clientId && item.kind === kind,
    ),
  );
  if (!chatKey || !upload || upload.status === 'done') return children;
  const retry = () => {
    const asset = assetOf(upload.clientKey);
    const refusal = asset && checkAssetSize(asset);
    // It would fail again and again, and the photo has no room to say why.
    if (refusal) show('Не загрузилось', refusal);
    else dispatch(retryUpload(chatKey, upload.clientKey));
  };
  const state = {
    progress: upload.progress,
    failed: upload.status === 'failed',
    onCancel: () => dispatch(cancelPendingMedia(chatKey, clientId ?? '', upload.clientKey)),
    onRetry: retry,
  };
  return <UploadOverlay state={state} isNarrow={props.isNarrow} isRound={kind === 'videoNote'} />;
}

const { space } = theme;

const styles = StyleSheet.create({
  // What isn't on a button goes to the photo below.
  veil: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.xs,
    pointerEvents: 'box-none',
  },
  round: { borderRadius: theme.radius.full },
  buttons: { flexDirection: 'row', gap: space.sm, pointerEvents: 'box-none' },
  button: { alignItems: 'center', justifyContent: 'center' },
  caption: { textAlign: 'center', pointerEvents: 'none' },
});
