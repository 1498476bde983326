import { router } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { isSavedChat } from '@/chats/chatLabels';
import { TABS } from '@/navigation/openAboveTabs';
import { useOpenBotCard, useOpenGroupProfile, useOpenProfile } from '@/navigation/openFunctions';
import type { StoryBack } from '@/navigation/routeParams';
import { storyRoute } from '@/navigation/routes';
import { Pressable } from '@/platform/Pressable';
import { whenShown } from '@/platform/whenShown';
import type { ChatRef } from '@/store/chatKey';
import { useAppSelector } from '@/store/hooks';
import { BAND_BLUR, FrostedButton, FrostedSurface } from '@/ui/controls';
import { theme } from '@/ui/theme';

import { ChatHeading } from './ChatHeading';

/** The gap over the header, and the height of its buttons. */
const TOP = 4;
const HEIGHT = 44;

/** How far down the header reaches, before it is measured: large text makes it higher. */
export const useUsualHeaderBottom = () => useSafeAreaInsets().top + TOP + HEIGHT;

export interface ConversationHeaderProps {
  chat: ChatRef;
  embedded: boolean;
  onBack?: () => void;
  storyBack?: StoryBack;
  /** Tells where it ends, in the screen's coordinates. */
  onBottom: (y: number) => void;
}

/** Floats above the messages. */
export function ConversationHeader({
  chat,
  embedded,
  onBack,
  storyBack,
  onBottom,
}: ConversationHeaderProps) {
  const { top } = useSafeAreaInsets();
  const openInfo = useOpenInfo(chat);
  const leave = () => leaveChat(storyBack);
  const goBack = embedded ? onBack : leave;
  return (
    <FrostedSurface
      intensity={BAND_BLUR}
      fade="bottom"
      style={styles.header}
      contentStyle={styles.band}
    >
      <View
        pointerEvents="box-none"
        onLayout={whenShown(({ y, height }) => onBottom(y + height))}
        style={[styles.row, { marginTop: top + TOP }]}
      >
        {goBack && (
          <FrostedButton
            name={embedded ? 'arrow-left' : 'chevron-left'}
            iconSize={28}
            accessibilityLabel="Назад"
            onPress={goBack}
          />
        )}
        <Pressable
          role={openInfo ? 'button' : undefined}
          disabled={!openInfo}
          onPress={openInfo}
          style={({ pressed }) => [styles.title, pressed && styles.pressed]}
        >
          <FrostedSurface style={styles.pill} contentStyle={styles.heading}>
            <ChatHeading chat={chat} storyBack={storyBack} onStoryPress={leave} />
          </FrostedSurface>
        </Pressable>
        {chat.chatType === 'group' && (
          <FrostedButton
            name="more-vertical"
            accessibilityLabel="Информация о группе"
            onPress={openInfo}
          />
        )}
      </View>
    </FrostedSurface>
  );
}

/** Nothing for chats that have no card of their own. */
const useOpenInfo = ({ chatId, chatType }: ChatRef) => {
  const isSaved = useAppSelector(({ auth }) => isSavedChat(chatType, chatId, auth.userId));
  const openGroup = useOpenGroupProfile();
  const openProfile = useOpenProfile();
  const openBot = useOpenBotCard();
  if (chatType === 'group') return () => openGroup(chatId);
  if (chatType === 'bot') return () => openBot(chatId, { from: 'chat' });
  if (chatType === 'user' && !isSaved) return () => openProfile(chatId, { from: 'chat' });
  return undefined;
};

/** A story's comments lead back to the story. */
const leaveChat = (storyBack?: StoryBack) => {
  if (storyBack) {
    router.replace(storyRoute(storyBack.authorId, storyBack.postId));
  } else if (router.canGoBack()) {
    router.back();
  } else {
    router.replace(TABS);
  }
};

const styles = StyleSheet.create({
  header: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    pointerEvents: 'box-none',
    // The room around the buttons that answers a finger would make the page wider than the window.
    overflow: 'hidden',
  },
  band: { paddingBottom: 4, pointerEvents: 'box-none' },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.space.sm,
    paddingHorizontal: theme.space.sm,
  },
  title: { flex: 1 },
  pressed: { opacity: 0.6 },
  pill: { borderRadius: HEIGHT / 2 },
  // The picture lies in the round end, as far from each side.
  heading: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: HEIGHT,
    paddingVertical: 3,
    paddingStart: 4,
    paddingEnd: theme.space.lg,
  },
});
