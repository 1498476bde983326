import { File } from 'expo-file-system';

/** Deletes a file of the app's own. */
export const discardFile = (uri: string) => {
  const file = new File(uri);
  if (file.exists) file.delete();
};
