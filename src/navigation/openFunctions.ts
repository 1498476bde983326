/** Open a screen in the pane where there is one, and on top of the stack everywhere else. */
import { router, useNavigation } from 'expo-router';
import { useCallback } from 'react';

import { aboveShown, asNextPlace, hasPaneNow, useChatSelection } from './paneSelection';
import { selectionRoute, storyRoute } from './routes';
import type { EditorTarget, PaneSelection } from './types';

const useOpen = () => {
  const navigation = useNavigation();
  const { select, hasProvider } = useChatSelection();

  return (selection: PaneSelection, { keepsBack = true } = {}) => {
    if (hasProvider && hasPaneNow()) select((keepsBack ? aboveShown : asNextPlace)(selection));
    // The second of two quick presses comes from a screen that is already covered.
    else if (navigation.isFocused()) router.push(selectionRoute(selection));
  };
};

/** For the lists of the tabs, which stay beside the pane: nothing there leads back to what it showed before. */
export const useOpenFromTab = () => {
  const { select } = useChatSelection();
  // The rows of a list are drawn again when it changes.
  return useCallback(
    (selection: PaneSelection) => {
      if (hasPaneNow()) select(selection);
      // Two quick presses open it once.
      else router.navigate(selectionRoute(selection));
    },
    [select],
  );
};

export const useOpenProfile = () => {
  const open = useOpen();
  return (userId: number, { handle }: { handle?: string } = {}) =>
    open({ kind: 'user', userId, handle });
};

export const useOpenGroupProfile = () => {
  const open = useOpen();
  return (roomId: number) => open({ kind: 'group', roomId });
};

export const useOpenBotCard = () => {
  const open = useOpen();
  return (botId: number) => open({ kind: 'botInfo', botId });
};

export const useOpenChannelInfo = () => {
  const open = useOpen();
  return (channelId: number) => open({ kind: 'channelInfo', channelId });
};

/** A feed is a place of its own. */
export const useOpenChannelFeed = () => {
  const open = useOpen();
  return (channelId: number) => open({ kind: 'channel', channelId }, { keepsBack: false });
};

/** Of a channel's post, which names their chat. */
export const useOpenComments = () => {
  const open = useOpen();
  return (postId: number) => open({ kind: 'chat', chatId: postId, chatType: 'external-resource' });
};

/** Above everything, on a wide layout, too. The second of two quick presses comes from a covered screen. */
export const useOpenStory = () => {
  const navigation = useNavigation();
  return (authorId: number, postId: number) => {
    if (navigation.isFocused()) router.push(storyRoute(authorId, postId));
  };
};

export const useOpenEditor = () => {
  const open = useOpen();
  return (editor: EditorTarget) => open({ kind: 'editor', editor });
};

export const useOpenEditProfile = () => {
  const open = useOpen();
  return () => open({ kind: 'settings', screen: 'editProfile' });
};
