import { useEffect, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';

import type { PickedAsset } from '@/media/picked';
import { useCameraPermission } from '@/platform/camera/cameraPermissions';
import { theme } from '@/ui/theme';

import { NoCameraAccess } from './NoCameraAccess';
import { OpenCamera } from './OpenCamera';

export interface CameraCaptureProps {
  visible: boolean;
  /** Else it takes photos only. */
  allowVideo: boolean;
  maxVideoMs: number;
  onCapture: (picked: PickedAsset) => void;
  /** The user has closed the camera, or sent what it took. */
  onClose: () => void;
}

/** The app's own camera, for the inside of a window that covers the screen. */
export function CameraCapture({ visible, ...camera }: CameraCaptureProps) {
  return visible ? <PermittedCamera {...camera} /> : null;
}

function PermittedCamera(camera: Omit<CameraCaptureProps, 'visible'>) {
  const permission = useAskedPermission();
  return (
    <View style={styles.stage}>
      {!permission && <ActivityIndicator size="large" color={theme.color.onMedia} />}
      {permission?.granted === false && <NoCameraAccess onClose={camera.onClose} />}
      {permission?.granted && <OpenCamera {...camera} />}
    </View>
  );
}

/** Nothing until it is known and, where the system may still ask, the user has answered. */
const useAskedPermission = () => {
  const [permission, ask] = useCameraPermission();
  const [hasAnswered, setAnswered] = useState(false);
  const mayAsk = permission !== undefined && !permission.granted && permission.canAskAgain;
  useEffect(() => {
    if (mayAsk) void ask().then(() => setAnswered(true));
  }, [mayAsk, ask]);
  return mayAsk && !hasAnswered ? undefined : permission;
};

const styles = StyleSheet.create({
  stage: { flex: 1, justifyContent: 'center', backgroundColor: theme.color.scrim },
});
