/** On a phone React Native's own list and scroll view do everything, holding the reader's place included. */
export { ScrollView as TimelineScrollView, VirtualizedList } from 'react-native';

/** How long newly needed rows are gathered before they are drawn together. */
export const BATCH_MS = 50;
