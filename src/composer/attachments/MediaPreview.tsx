/*
 * Shows one staged photo or video in a window of its own, with its upload and a caption. The item
 * is looked up by its two keys and decides what is on the stage, which progress row is drawn and
 * whether sending is blocked. Caption changes, cancelling and sending go to the owner, who also
 * closes the window; only a retry is dispatched from here.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { percentOf } from '@/media/uploads/rules';
import { retryUpload } from '@/media/uploads/thunks';
import type { UploadItem } from '@/media/uploads/types';
import { Picture } from '@/platform/Picture';
import { Pressable } from '@/platform/Pressable';
import { KeyboardArea } from '@/platform/typing/KeyboardArea';
import { useAppDispatch } from '@/store/hooks';
import { Icon, OverlayButton } from '@/ui/controls';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';
import { FullWindow } from '@/ui/window/FullWindow';

import { CaptionBar } from './CaptionBar';
import { PreviewVideo } from './PreviewVideo';
import { useShownItem } from './useShownItem';
import { KeyboardGap } from '../KeyboardGap';

interface MediaPreviewProps {
  /** Where the photo or video is staged, and which it is. */
  mediaKey: string;
  clientKey: string;
  /**
   * Read once by the caption field, so a later value doesn't replace what has been typed.
   */
  initialCaption: string;
  onCaptionChange: (caption: string) => void;
  /** Its owner closes it. */
  onCancel: () => void;
  /**
   * Goes to the window alone, while `onCancel` serves both the back action and the cross.
   */
  onLeave: () => void;
  onSend: () => void;
}

/** A closer look at one photo or video before it is sent, while it is being uploaded already. */
export function MediaPreview(props: MediaPreviewProps) {
  // The content is a separate component so that its hooks run inside the window and not in the
  // screen that opened it.
  return (
    <FullWindow
      isOpen
      label="Просмотр"
      motion="slide"
      isDark
      onBack={props.onCancel}
      onLeave={props.onLeave}
    >
      <Content {...props} />
    </FullWindow>
  );
}

function Content({
  mediaKey,
  clientKey,
  initialCaption,
  onCaptionChange,
  onCancel,
  onSend,
}: MediaPreviewProps) {
  const dispatch = useAppDispatch();
  const { top, left, right } = useSafeAreaInsets();
  // There may be no item; the stage and the progress row are then left empty, while the caption
  // and the cross remain. Of the statuses only "failed" blocks sending, so it can be asked for
  // while the upload is still running.
  const item = useShownItem(mediaKey, clientKey);
  return (
    <View style={[styles.window, { paddingLeft: left, paddingRight: right }]}>
      <KeyboardArea>
        <View style={styles.stage}>{item && <Stage item={item} />}</View>
        <View style={styles.bottom}>
          {item && (
            <Progress item={item} onRetry={() => dispatch(retryUpload(mediaKey, clientKey))} />
          )}
          <CaptionBar
            isOnMedia
            initialCaption={initialCaption}
            onChange={onCaptionChange}
            isDisabled={item?.status === 'failed'}
            onSend={onSend}
          />
        </View>
        <KeyboardGap />
      </KeyboardArea>
      <OverlayButton
        label="Отмена"
        size={40}
        onPress={onCancel}
        style={[styles.close, { top: top + theme.space.sm, left: left + theme.space.sm }]}
      >
        <Icon name="x" size={22} color="onMedia" />
      </OverlayButton>
    </View>
  );
}

/**
 * Both are shown from the local file, so the look doesn't wait for the upload. Whatever isn't a
 * video is treated as a photo.
 */
const Stage = ({ item: { kind, localUri } }: { item: UploadItem }) =>
  kind === 'video' ? <PreviewVideo uri={localUri} /> : <PreviewPhoto uri={localUri} />;

/** One that can't be shown here may well be sent. */
function PreviewPhoto({ uri }: { uri: string }) {
  // Stays true for as long as the photo is mounted. It changes only what is drawn, not the item or
  // its upload, so sending isn't blocked by it.
  const [isBroken, setBroken] = useState(false);
  return isBroken ? (
    <View style={styles.missing}>
      <Icon name="image" size={48} color="onMediaMuted" />
    </View>
  ) : (
    <Picture uri={uri} onError={() => setBroken(true)} style={styles.picture} />
  );
}

function Progress({ item, onRetry }: { item: UploadItem; onRetry: () => void }) {
  // The general message stands in only when the item has no `error` of its own.
  const { status, progress, error = 'Не удалось загрузить' } = item;
  // The row goes away when the upload is done, and the stage, which takes the space that is left,
  // grows by it.
  if (status === 'done') return null;
  if (status === 'failed') {
    return (
      <View style={styles.row}>
        <Icon name="alert-circle" size={20} color="danger" />
        <Text variant="caption" color="onMedia" numberOfLines={2} style={styles.error}>
          {error}
        </Text>
        <Pressable
          role="button"
          accessibilityLabel="Повторить загрузку"
          hitSlop={6}
          onPress={onRetry}
          style={({ pressed }) => [styles.retry, pressed && styles.pressed]}
        >
          <Text variant="caption" weight="semibold" color="onMedia">
            Повторить
          </Text>
        </Pressable>
      </View>
    );
  }
  // Any status other than done or failed ends up here. One number sets both the bar and the label,
  // so they agree: 40 gives a width of 40% and the text "40%".
  const percent = percentOf(progress);
  return (
    <View style={styles.row}>
      <View style={styles.track}>
        <View style={[styles.done, { width: `${percent}%` }]} />
      </View>
      <Text variant="caption" color="onMediaMuted" style={styles.percent}>
        {percent}%
      </Text>
    </View>
  );
}

/**
 * Taken from the fixed theme once, when the module loads. The window is dark whatever the theme
 * is, so these colours needn't follow it.
 */
const { color, layout, radius, space } = theme;

/**
 * The label's least width and its equally wide digits keep the track from changing length as the
 * number goes from 9 to 10. `minHeight: 0` lets the stage give way when the keyboard or a longer
 * caption needs room.
 */
const styles = StyleSheet.create({
  window: { flex: 1, backgroundColor: color.scrim },
  stage: { flex: 1, minHeight: 0 },
  picture: { width: '100%', height: '100%', objectFit: 'contain' },
  missing: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  bottom: {
    width: '100%',
    maxWidth: layout.content,
    alignSelf: 'center',
    gap: space.sm,
    padding: space.sm,
  },
  close: { position: 'absolute' },
  pressed: { opacity: 0.6 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.sm,
    minHeight: 32,
    paddingHorizontal: space.sm,
  },
  error: { flex: 1 },
  retry: {
    paddingHorizontal: space.md,
    paddingVertical: 6,
    borderRadius: radius.full,
    backgroundColor: color.onAccentSoft,
  },
  track: {
    flex: 1,
    height: 3,
    overflow: 'hidden',
    borderRadius: radius.full,
    backgroundColor: color.onMediaTrack,
  },
  done: { height: '100%', borderRadius: radius.full, backgroundColor: color.onMedia },
  percent: { minWidth: 40, textAlign: 'right', fontVariant: ['tabular-nums'] },
});
