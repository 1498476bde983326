/*
 * Draws the middle of a conversation's header: a picture and, beside it, the title with its
 * subtitle. A selector turns the store's state into what is shown, and a last known face, when one
 * is passed in, is laid over that. The picture is the chat's avatar, or, when `storyBack` is set,
 * a thumbnail that leads back to the story.
 */
import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';

import { ChatAvatar } from '@/chats/ChatAvatar';
import { selectTypingLabel } from '@/chats/typing/selectors';
import { captureImageError } from '@/lib/clientLog';
import { isEqual } from '@/lib/isEqual';
import type { StoryBack } from '@/navigation/routeParams';
import { Picture } from '@/platform/Picture';
import { Pressable } from '@/platform/Pressable';
import { type ChatRef, chatKey } from '@/store/chatKey';
import { useAppSelector } from '@/store/hooks';
import { normalizeImageUri } from '@/ui/format/imageUri';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { chatIdentity } from './chatIdentity';
import { HeadingTexts } from './HeadingTexts';

interface ChatHeadingProps {
  chat: ChatRef;
  /** For a chat that the store has forgotten. */
  lastFace?: { title: string; avatar?: string };
  storyBack?: StoryBack;
  onStoryPress: () => void;
}

/** Whose chat it is, and what they are doing. */
export function ChatHeading({ chat, lastFace, storyBack, onStoryPress }: ChatHeadingProps) {
  const identity = useChatIdentity(chat);
  // The later spread wins, so `lastFace` replaces the title and the avatar, even with an undefined
  // avatar, while the subtitle and the flags stay as the store has them. An undefined `lastFace`
  // spreads to nothing.
  const { title, avatar, saved, subtitle, online, verified } = { ...identity, ...lastFace };
  return (
    <>
      {storyBack ? (
        <StoryThumb uri={storyBack.thumb} onPress={onStoryPress} />
      ) : (
        <ChatAvatar
          chatType={chat.chatType}
          title={title}
          avatar={avatar}
          saved={saved}
          size={36}
        />
      )}
      <HeadingTexts title={title} subtitle={subtitle} online={online} verified={verified} />
    </>
  );
}

const useChatIdentity = (chat: ChatRef) => {
  const { chatId, chatType } = chat;
  // Made anew only when the id or the type changes, so that a new but equal `chat` object keeps
  // the same selector.
  const selectTyping = useMemo(
    () => selectTypingLabel(chatKey(chatId, chatType), chatType === 'group'),
    [chatId, chatType],
  );
  // `chatIdentity` builds a new object on each call; compared by reference, it would draw the
  // heading again after every change in the store.
  return useAppSelector((state) => chatIdentity(state, chat, selectTyping(state)), isEqual);
};

function StoryThumb({ uri, onPress }: { uri: string | null; onPress: () => void }) {
  const styles = useThemedStyles(createStyles);
  const address = normalizeImageUri(uri);
  return (
    <Pressable
      role="button"
      accessibilityLabel="Вернуться к истории"
      hitSlop={{ top: 6, bottom: 6, left: 4, right: 6 }}
      onPress={onPress}
      style={({ pressed }) => [styles.thumbFrame, pressed && styles.pressed]}
    >
      {address ? (
        <Picture
          uri={address}
          onError={(reason) => captureImageError('story', address, reason)}
          style={styles.thumb}
        />
      ) : (
        <View style={styles.thumb} />
      )}
    </Pressable>
  );
}

const createStyles = ({ color, radius }: ThemeTokens) =>
  StyleSheet.create({
    // Clear of the pill's round end.
    thumbFrame: { marginStart: 8 },
    thumb: { width: 30, height: 38, borderRadius: radius.sm, backgroundColor: color.chip },
    pressed: { opacity: 0.6 },
  });
