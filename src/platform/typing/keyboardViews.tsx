// The file ends like its twin for the browser, or the bundler would take it there, too.
export { KeyboardAwareScrollView, KeyboardProvider } from 'react-native-keyboard-controller';
