import { requestPermissionsAsync, saveToLibraryAsync } from 'expo-media-library/legacy';

/** Asks for the right to add to the gallery, which doesn't include looking into it. */
export const mayAddToGallery = async () => (await requestPermissionsAsync(true)).granted;

/** Its name tells the gallery what kind of file it is. */
export const saveToGallery = (uri: string, _name: string) => saveToLibraryAsync(uri);
