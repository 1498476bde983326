/*
 * Hands strings by key to AsyncStorage and back; a key that isn't stored reads as null.
 */
import AsyncStorage from '@react-native-async-storage/async-storage';

export const keyValueStore = {
  get: (key: string) => AsyncStorage.getItem(key),
  set: (key: string, value: string) => AsyncStorage.setItem(key, value),
  remove: (key: string) => AsyncStorage.removeItem(key),
  keys: () => AsyncStorage.getAllKeys(),
};
