/** Open a screen in the pane where there is one, and on top of the stack everywhere else. */
import { useNavigation, useRouter } from 'expo-router';

import { aboveShown, asNextPlace, hasPaneNow, useChatSelection } from './paneSelection';
import { chatSurfaceRoute, editorRoute, idRoute, selectionRoute, storyRoute } from './routes';
import type { Address, EditorTarget, PaneSelection } from './types';

const useOpen = () => {
  const router = useRouter();
  const navigation = useNavigation();
  const { select, hasProvider } = useChatSelection();

  return (selection: PaneSelection, route: Address | undefined, { keepsBack = true } = {}) => {
    if (hasProvider && hasPaneNow()) select((keepsBack ? aboveShown : asNextPlace)(selection));
    // The second of two quick presses comes from a screen that is already covered.
    else if (route && navigation.isFocused()) router.push(route);
  };
};

/** For the lists of the tabs, which stay beside the pane: nothing there leads back to what it showed before. */
export const useOpenFromTab = () => {
  const router = useRouter();
  const { select } = useChatSelection();
  return (selection: PaneSelection) => {
    const route = selectionRoute(selection);
    if (hasPaneNow()) select(selection);
    // Two quick presses open it once.
    else if (route) router.navigate(route);
  };
};

export const useOpenProfile = () => {
  const open = useOpen();
  return (userId: number, { handle }: { handle?: string } = {}) =>
    open(
      { kind: 'user', userId, handle },
      idRoute('/(app)/user/[id]', userId, handle ? { handle } : undefined),
    );
};

export const useOpenGroupProfile = () => {
  const open = useOpen();
  return (roomId: number) => open({ kind: 'group', roomId }, idRoute('/(app)/group/[id]', roomId));
};

export const useOpenBotCard = () => {
  const open = useOpen();
  return (botId: number) =>
    open({ kind: 'botInfo', botId }, idRoute('/(app)/bot-info/[id]', botId));
};

export const useOpenChannelInfo = () => {
  const open = useOpen();
  return (channelId: number) =>
    open({ kind: 'channelInfo', channelId }, idRoute('/(app)/channel-info/[id]', channelId));
};

/** A feed is a place of its own. */
export const useOpenChannelFeed = () => {
  const open = useOpen();
  return (channelId: number) =>
    open({ kind: 'channel', channelId }, idRoute('/(app)/channel/[id]', channelId), {
      keepsBack: false,
    });
};

/** Of a channel's post, which names their chat. */
export const useOpenComments = () => {
  const open = useOpen();
  return (postId: number) =>
    open(
      { kind: 'chat', chatId: postId, chatType: 'external-resource' },
      chatSurfaceRoute('external-resource', postId),
    );
};

/** Above everything, on a wide layout, too. The second of two quick presses comes from a covered screen. */
export const useOpenStory = () => {
  const router = useRouter();
  const navigation = useNavigation();
  return (authorId: number, postId: number) => {
    if (navigation.isFocused()) router.push(storyRoute(authorId, postId));
  };
};

export const useOpenEditor = () => {
  const open = useOpen();
  return (editor: EditorTarget) => open({ kind: 'editor', editor }, editorRoute(editor));
};

export const useOpenEditProfile = () => {
  const open = useOpen();
  return () => open({ kind: 'settings', screen: 'editProfile' }, '/(app)/edit-profile');
};
