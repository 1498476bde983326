/*
 * Shows a spinner while a chat's messages are not loaded and the connection is up; otherwise it
 * draws nothing.
 */
import { ActivityIndicator, StyleSheet } from 'react-native';

import { selectLoadedChat } from '@/messages/selectors';
import { chatKey, type ChatRef } from '@/store/chatKey';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppSelector } from '@/store/hooks';
import { useTheme } from '@/ui/theme';

/** Until the first page has come. */
export function LoadingChat({ chat }: { chat: ChatRef }) {
  const { color } = useTheme();
  const isConnected = useAppSelector(selectIsConnected);
  const { loaded } = useAppSelector(selectLoadedChat(chatKey(chat.chatId, chat.chatType)));
  // Offline nothing is drawn even though the chat isn't loaded; the spinner appears once the
  // connection is back.
  if (loaded || !isConnected) return null;
  return <ActivityIndicator color={color.accent} style={styles.loading} />;
}

const styles = StyleSheet.create({ loading: { marginVertical: 48 } });
