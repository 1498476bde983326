/*
 * Opens the camera in a full window from a button and prints the picked asset as JSON, to try it
 * without the rest of the app.
 */
import { useState } from 'react';

import { config } from '@/lib/config';
import type { PickedAsset } from '@/media/picked';
import { Button } from '@/ui/controls/Button';
import { Screen } from '@/ui/layout/Screen';
import { Text } from '@/ui/text';
import { FullWindow } from '@/ui/window/FullWindow';

import { CameraCapture } from '../CameraCapture';

/** The camera alone, and what it hands over. */
export function CameraGallery() {
  const [isOpen, setOpen] = useState(false);
  // Kept outside the window, so a video that is finished only after closing still appears. It
  // stays until the next capture replaces it.
  const [picked, setPicked] = useState<PickedAsset>();
  // Shared by the window's back action and the camera's own closing, so both lead to the same
  // state.
  const close = () => setOpen(false);
  return (
    <Screen edges={['top']}>
      <Button label="Открыть камеру" onPress={() => setOpen(true)} />
      {picked && <Text selectable>{JSON.stringify(picked)}</Text>}
      <FullWindow isOpen={isOpen} label="Камера" motion="slide" isDark onBack={close}>
        <CameraCapture
          visible
          allowVideo
          maxVideoMs={config.maxCameraVideoDurationMs}
          onCapture={setPicked}
          onClose={close}
        />
      </FullWindow>
    </Screen>
  );
}
