/*
 * Draws a chat's picture. The saved flag is checked first, so the chat with oneself gets the
 * bookmark disc even when an avatar is passed too. Other chats go to Avatar with their picture and
 * title, and only bots bring a fallback icon of their own.
 */
import { StyleSheet, View } from 'react-native';

import type { ChatType } from '@/store/chatKey';
import { Avatar, Icon } from '@/ui/controls';
import { useTheme } from '@/ui/theme';

import type { ChatFace } from './chatFace';

interface ChatAvatarProps extends Partial<ChatFace> {
  chatType: ChatType;
  size: number;
}

/** A chat's picture, or what stands for it. */
export const ChatAvatar = ({ chatType, size, title, avatar, saved }: ChatAvatarProps) =>
  saved ? (
    <SavedAvatar size={size} />
  ) : (
    <Avatar
      uri={avatar}
      name={title}
      size={size}
      fallbackIcon={chatType === 'bot' ? 'cpu' : undefined}
    />
  );

/** Stands for the chat with oneself. */
function SavedAvatar({ size }: { size: number }) {
  const { color } = useTheme();
  // Half the side as radius makes a circle: a size of 40 gives 20, and an icon of 22.
  const circle = { width: size, height: size, borderRadius: size / 2 };
  return (
    <View aria-hidden style={[styles.disc, circle, { backgroundColor: color.accent }]}>
      <Icon name="bookmark" size={Math.round(size * 0.55)} color="onAccent" />
    </View>
  );
}

const styles = StyleSheet.create({ disc: { alignItems: 'center', justifyContent: 'center' } });
