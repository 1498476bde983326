import type { ModalProps } from 'react-native';

/** Every modal that covers the whole screen turns with the phone. */
export const MODAL_ORIENTATIONS: ModalProps['supportedOrientations'] = [
  'portrait',
  'portrait-upside-down',
  'landscape',
];
