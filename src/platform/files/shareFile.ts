import { isAvailableAsync, shareAsync } from 'expo-sharing';

interface ShareOptions {
  title: string;
  mimeType: string;
}

/** Whether this device has a share sheet. */
export const canShareFiles = isAvailableAsync;

/** Hands a file of this device to an app that the user picks. */
export const shareFile = (uri: string, { title, mimeType }: ShareOptions) =>
  shareAsync(uri, { dialogTitle: title, mimeType });
