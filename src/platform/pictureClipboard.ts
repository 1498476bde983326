import { setImageAsync } from 'expo-clipboard';
import { File } from 'expo-file-system';

/** Puts a picture of this device on the clipboard, as soon as it is there. */
export const copyPicture = async (uri: Promise<string>) =>
  setImageAsync(await new File(await uri).base64());
