/*
 * Gives the feed of a channel its card actions and the state of the post menu. A card calls a
 * handler with its post; opening a menu makes `useMenus` ask for the content, which is built from
 * the store at that moment, and a pressed button runs one of the commands. Saving and pinning can
 * fail later, and then resolve to a notice that `tell` receives. The cards, the menus and the
 * deletion share one set of view maps.
 */
import { useState, type RefObject } from 'react';

import { messageButtons, type MessageCommands } from '@/bubble/menu/messageButtons';
import { openForwarding, openReactors, openReport } from '@/bubble/menu/openScreens';
import { useClipboard } from '@/bubble/menu/useClipboard';
import { useDeletion } from '@/bubble/menu/useDeletion';
import { useLateNotice, type Notice } from '@/bubble/menu/useLateNotice';
import { useMenus, type Menu, type MenuContent } from '@/bubble/menu/useMenus';
import { useReacting } from '@/bubble/menu/useReacting';
import type { BubbleViews, MessageListHandle, RowActions } from '@/bubble/types';
import { saveAll, saveMedia } from '@/media/actions/mediaActions';
import { decodeEntities } from '@/messages/decodeEntities';
import { openUrl } from '@/messages/text/openUrl';
import type { BoxMedia, Message } from '@/messages/types';
import { useOpenComments } from '@/navigation/openFunctions';
import { chatKey } from '@/store/chatKey';
import { useAppStore } from '@/store/hooks';
import { useStableFunctions } from '@/ui/useStableFunctions';

import { openPostComments } from '../comments';
import { channelPostLink } from '../postLinks';
import { setChannelSticky } from '../requests';
import { selectChannel } from '../selectors';

/** What a card asks of its feed. The feed gives all of them the same object for its whole life. */
export interface PostCardActions extends Pick<
  RowActions,
  'openFocusMenu' | 'onLongPressMessage' | 'onReact' | 'onOpenReactions' | 'onLike'
> {
  onComments: (post: Message) => void;
  views: BubbleViews;
}

interface Surroundings {
  channelId: number;
  list: RefObject<Pick<MessageListHandle, 'rememberOffset' | 'forgetOffset'> | null>;
  onEdit: (post: Message) => void;
}

interface PostActions {
  /** The post whose menu is open. */
  activeId: number | null;
  cardActions: PostCardActions;
  /** For `PostMenu`. */
  menu: Menu;
}

/** What the user can do with the posts of a channel. */
export const usePostActions = ({ channelId, list, onEdit }: Surroundings): PostActions => {
  const { dispatch } = useAppStore();
  // The maps are made once, in the initial state. The cards, `useMenus` and `useDeletion` must all
  // hold the same ones, or nodes put in by one would not be found by another.
  const [views] = useState<BubbleViews>(() => ({
    bubbleNodes: new Map(),
    bubbleSnapNodes: new Map(),
  }));
  const { react } = useReacting();
  const openComments = useOpenComments();
  const { activeId, menu, openFocusMenu, openSheet } = useMenus({
    contentOf: usePostMenuContent(channelId, onEdit),
    question: 'Удалить пост?',
    deleteMessages: useDeletion(list, views),
    views,
  });

  const handlers = useStableFunctions<Omit<PostCardActions, 'views'>>({
    openFocusMenu,
    onLongPressMessage: openSheet,
    onReact: ({ id }, reaction) => react(id, reaction),
    onLike: ({ id }) => react(id, 'love'),
    onOpenReactions: ({ id }, reaction) => openReactors(id, reaction),
    // The request isn't waited for, so the comments open at once even when the server is slow.
    onComments({ id }) {
      void dispatch(openPostComments(id));
      openComments(id);
    },
  });
  // This object is made from the handlers of the first render and never replaced. It relies on
  // `useStableFunctions` to lead to the current handlers; plain closures here would keep the first
  // channel and the first `onEdit`.
  const [cardActions] = useState(() => ({ ...handlers, views }));
  return { activeId, cardActions, menu };
};

/**
 * Resolves to null when the media was saved, so there is nothing to tell. Any result other than
 * 'ok' and 'denied' is told as an unavailable file. The list needs at least one item, since a list
 * that isn't longer than one is saved by its first.
 */
const save = async (media: readonly BoxMedia[]): Promise<Notice | null> => {
  const result = await (media.length > 1 ? saveAll(media) : saveMedia(media[0]));
  if (result === 'ok') return null;
  const isDenied = result === 'denied';
  return [
    'Не удалось сохранить',
    isDenied ? 'Нет доступа к галерее.' : 'Файл недоступен. Попробуйте ещё раз.',
  ];
};

const usePostMenuContent = (channelId: number, onEdit: (post: Message) => void) => {
  const { dispatch, getState } = useAppStore();
  const tell = useLateNotice();
  const { copyText, copyImage } = useClipboard();
  const { reactionsTo } = useReacting();
  const key = chatKey(channelId, 'channel');

  // Unpinning sends null in place of a post's id. The title of the notice follows what was asked
  // for, not what is pinned now.
  const pin = async (postId: number, isPinned: boolean): Promise<Notice | null> => {
    const { ok } = await dispatch(setChannelSticky(channelId, isPinned ? postId : null));
    if (ok) return null;
    return [isPinned ? 'Не удалось закрепить' : 'Не удалось открепить', 'Попробуйте ещё раз.'];
  };

  return (post: Message, remove: () => void, link?: string): MenuContent | null => {
    // The state is read when a menu opens, not subscribed to, so the rights are those of that
    // moment and a change in the store doesn't render the feed again.
    const state = getState();
    const channel = selectChannel(channelId)(state);
    // The role 'staff' isn't enough to pin, or to edit and delete the posts of others. A channel
    // that isn't in the store has no role and gives none of these rights either.
    const isInCharge = channel?.role === 'owner' || channel?.role === 'admin';
    const rights = {
      ownId: state.auth.userId,
      isPinned: channel?.stickyPostId === post.id,
      mayPin: isInCharge,
      mayDeleteOthers: isInCharge,
      mayEditOthers: isInCharge,
    };
    const commands: MessageCommands = {
      openLink: (address) => void openUrl(address),
      copyLink: copyText,
      edit: () => onEdit(post),
      copyWords: () => copyText(decodeEntities(post.text)),
      copyImage,
      saveMedia: (media) => void tell(save(media)),
      copyPostLink: () => copyText(channelPostLink(channelId, post.id, channel?.handle)),
      forward: () => openForwarding(key, [post.id]),
      pin: (isPinned) => void tell(pin(post.id, isPinned)),
      report: () => openReport(key, post.id),
      remove,
    };
    const buttons = messageButtons(post, rights, commands, link);
    const reactions = reactionsTo(post);
    // Null stands for no content: neither a button nor a reaction can be offered for this post.
    return buttons.length || reactions ? { buttons, reactions } : null;
  };
};
