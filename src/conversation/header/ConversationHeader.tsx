/*
 * Puts together a conversation's header: it decides where the back button leads, what a press on
 * the title opens and which call buttons stand beside it, and hands all this to the frame, with
 * the heading inside. One value ties much of it together: the function that opens the chat's card.
 * Where there is none, the title can't be pressed and no buttons stand beside it. A group's last
 * known name and avatar are kept here as well, for when the store drops that group.
 */
import { useNavigation, useRouter } from 'expo-router';
import { useState } from 'react';

import { startCall } from '@/calls/control/startCall';
import type { CallMedia } from '@/calls/types';
import { isSavedChat } from '@/chats/chatLabels';
import { selectChatMember } from '@/chats/member/selectors';
import { useOpenBotCard, useOpenGroupProfile, useOpenProfile } from '@/navigation/openFunctions';
import type { StoryBack } from '@/navigation/routeParams';
import { storyRoute } from '@/navigation/routes';
import { useLeave } from '@/navigation/useLeave';
import { chatKey, type ChatRef } from '@/store/chatKey';
import { useAppDispatch, useAppSelector } from '@/store/hooks';

import { ChatHeading } from './ChatHeading';
import { type HeaderAction, HeaderFrame } from './HeaderFrame';

interface ConversationHeaderProps {
  chat: ChatRef;
  embedded: boolean;
  onBack?: () => void;
  storyBack?: StoryBack;
  /** Tells where it ends, in the screen's coordinates. */
  onHeight: (height: number) => void;
}

export function ConversationHeader({
  chat,
  embedded,
  onBack,
  storyBack,
  onHeight,
}: ConversationHeaderProps) {
  const openInfo = useOpenInfo(chat);
  const lastFace = useLastFace(chat);
  const router = useRouter();
  const navigation = useNavigation();
  const close = useLeave();
  /** A story's comments lead back to the story. */
  const leave = () => {
    if (!storyBack) return close();
    // Once the screen has lost focus a further press does nothing, so a second tap can't replace
    // the story just opened.
    if (navigation.isFocused()) router.replace(storyRoute(storyBack.authorId, storyBack.postId));
  };
  // `leave` serves the story's thumbnail even when embedded; the back button then uses `onBack`,
  // and is absent without it.
  return (
    <HeaderFrame
      embedded={embedded}
      onBack={embedded ? onBack : leave}
      onOpenInfo={openInfo}
      buttons={useButtons(chat, openInfo)}
      onHeight={onHeight}
    >
      <ChatHeading chat={chat} lastFace={lastFace} storyBack={storyBack} onStoryPress={leave} />
    </HeaderFrame>
  );
}

/** Whoever is put out of a group still sees whose messages they are looking at. */
const useLastFace = ({ chatId, chatType }: ChatRef) => {
  const room = useAppSelector(({ chats }) =>
    chatType === 'group' ? chats.rooms[chatId] : undefined,
  );
  const [known, setKnown] = useState(room);
  // Set while rendering, which React allows for a component's own state: it renders again at once.
  // The comparison ends that loop, for on the next pass `room` is `known`.
  if (room && room !== known) setKnown(room);
  return room || !known ? undefined : { title: known.name, avatar: known.avatar };
};

/** To call whom the chat is with; a group tells more about itself, too. */
const useButtons = ({ chatId, chatType }: ChatRef, openInfo?: () => void): HeaderAction[] => {
  const dispatch = useAppDispatch();
  // Bots stop here although they have a card, and so does the chat with oneself, which has none.
  if (!openInfo || (chatType !== 'user' && chatType !== 'group')) return [];
  const call = (media: CallMedia) => () => void dispatch(startCall(chatId, media, chatType));
  const isGroup = chatType === 'group';
  const calls: HeaderAction[] = [
    {
      name: 'video',
      label: isGroup ? 'Групповой видеозвонок' : 'Видеозвонок',
      onPress: call('video'),
    },
    { name: 'phone', label: isGroup ? 'Групповой звонок' : 'Позвонить', onPress: call('audio') },
  ];
  if (!isGroup) return calls;
  return [...calls, { name: 'more-vertical', label: 'Информация о группе', onPress: openInfo }];
};

/** Nothing for chats that have no card of their own, or none any more for this user. */
const useOpenInfo = ({ chatId, chatType }: ChatRef) => {
  // Only an explicit false counts as being out: while the membership is unknown, the card can be
  // opened.
  const isOut = useAppSelector(selectChatMember(chatKey(chatId, chatType)))?.isMember === false;
  const isSaved = useAppSelector(({ auth }) => isSavedChat(chatType, chatId, auth.userId));
  const openGroup = useOpenGroupProfile();
  const openProfile = useOpenProfile();
  const openBot = useOpenBotCard();
  if (chatType === 'group') return isOut ? undefined : () => openGroup(chatId);
  if (chatType === 'bot') return () => openBot(chatId);
  if (chatType === 'user' && !isSaved) return () => openProfile(chatId);
  return undefined;
};
