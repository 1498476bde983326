/** Opens screens for what lies above all of them: a banner, a tapped push. `path` is what the user sees. */
import { router } from 'expo-router';

import type { ChatRef } from '@/store/chatKey';
import { makeWay } from '@/ui/makingWay';

import { openAboveTabs } from './openAboveTabs';
import {
  asNextPlace,
  foundInPane,
  hasPaneNow,
  insteadOfShown,
  requestPaneSelection,
  whenTabsAreThere,
} from './paneSelection';
import { chatSelection, isTabPath, selectionRoute } from './routes';
import type { Address, PaneSelection } from './types';

/** Nobody wants to come back to a link's notice. */
const isLinkNotice = (path: string) => /^\/[su]\//.test(path);

export const openFromAbove = (path: string, route: Address) => {
  makeWay();
  if (isLinkNotice(path)) openAboveTabs(route);
  else whenTabsAreThere(() => setTimeout(() => router.navigate(route)));
};

/**
 * The pane shows it where there is one, unless something covers the tabs. What lies open there already is gone back
 * to, or a lively evening would pile up the same few chats.
 */
export const openSelectionFromAbove = (
  path: string,
  selection: PaneSelection,
  asNew = asNextPlace,
) => {
  makeWay();
  if (hasPaneNow() && isTabPath(path))
    requestPaneSelection(foundInPane(selection) ?? asNew(selection));
  else openFromAbove(path, selectionRoute(selection));
};

export const openChatFromAbove = (path: string, chat: ChatRef) =>
  openSelectionFromAbove(path, chatSelection(chat));

/** For a tapped push: the chat takes the place of one that is open in the pane. */
export const openPushedChat = (path: string, chat: ChatRef) =>
  openSelectionFromAbove(path, chatSelection(chat), insteadOfShown);
