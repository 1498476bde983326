import { File } from 'expo-file-system';
import { PixelRatio, type View } from 'react-native';
import { captureRef, releaseCapture } from 'react-native-view-shot';

import type { Size } from '@/lib/geometry';

import { captureSizeOptions, parseRawSnapshot, type Pixels } from './pixels';

/** The view as it looks now. Raw, since packing and unpacking a picture takes longer than all the rest. */
export async function readPixels(view: View, size: Size): Promise<Pixels> {
  const scaledTo = captureSizeOptions(size, PixelRatio.get());
  const uri = await captureRef(view, { format: 'raw', result: 'tmpfile', ...scaledTo });
  try {
    return parseRawSnapshot(await new File(uri).bytes(), scaledTo);
  } finally {
    releaseCapture(uri);
  }
}
