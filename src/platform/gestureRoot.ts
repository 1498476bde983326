/** Around everything that has gestures. */
export { GestureHandlerRootView as GestureRoot } from 'react-native-gesture-handler';
