import { useContext, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { useCameraPermission } from '@/platform/camera/cameraPermissions';
import { CameraView } from '@/platform/camera/CameraView';
import { Pressable } from '@/platform/Pressable';
import { Icon } from '@/ui/controls';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';
import { useHasPassed } from '@/ui/useHasPassed';
import { ClosingContext } from '@/ui/window/openWindows';

/** The camera takes a while to start, and would make the sheet stutter on its way in. */
const START_DELAY_MS = 400;

interface CameraTileProps {
  width: number;
  height: number;
  label?: string;
  /** Another view needs the camera. */
  isTaken?: boolean;
  onPress: () => void;
}

/** Shows what the camera sees, where that is allowed already; it never asks. */
export function CameraTile(props: CameraTileProps) {
  const { width, height, label = 'Камера', isTaken = false, onPress } = props;
  const styles = useThemedStyles(createStyles);
  const [permission] = useCameraPermission();
  // The window that takes the sheet's place may be the camera's, and there is only one.
  const isGivenUp = useContext(ClosingContext) === 'none' || isTaken;
  return (
    <Pressable
      role="button"
      accessibilityLabel={label}
      onPress={onPress}
      style={[styles.tile, { width, height }]}
    >
      {permission?.granted && !isGivenUp && <LivePicture />}
      <View style={styles.label}>
        <Icon name="camera" size={24} color="onMedia" />
        <Text variant="caption" weight="medium" color="onMedia">
          {label}
        </Text>
      </View>
    </Pressable>
  );
}

function LivePicture() {
  const isDue = useHasPassed(START_DELAY_MS);
  const [hasFailed, setFailed] = useState(false);
  return (
    isDue &&
    !hasFailed && (
      <CameraView
        isActive
        facing="back"
        mode="picture"
        // The tile then stays what it is without a picture.
        onError={() => setFailed(true)}
        style={StyleSheet.absoluteFill}
      />
    )
  );
}

const createStyles = ({ color, space }: ThemeTokens) =>
  StyleSheet.create({
    tile: { overflow: 'hidden', backgroundColor: color.callStage },
    label: {
      ...StyleSheet.absoluteFill,
      alignItems: 'center',
      justifyContent: 'center',
      gap: space.xs,
      // Whatever the camera sees, the label can be read.
      backgroundColor: color.mediaRingBg,
      pointerEvents: 'none',
    },
  });
