import { useNavigation, useRouter } from 'expo-router';

import type { ChatRef } from '@/store/chatKey';

import { asNextPlace, requestPaneSelection, shownInPane, useChatSelection } from './paneSelection';
import { chatSelection, routeHref, selectionRoute } from './routes';
import { selectionKey, wayBack } from './selectionKey';
import type { PaneSelection } from './types';

/** The chat as the pane shows it, or leads back to it. */
const inPane = (shown: PaneSelection | null, chat: PaneSelection) =>
  wayBack(shown).findLast(({ selection }) => selectionKey(selection) === selectionKey(chat))
    ?.selection;

/** For somebody's profile: opens their chat, or goes back to it where it is open already. */
export const useReturnToChat = (embedded = false) => {
  const router = useRouter();
  const navigation = useNavigation();
  const { selected, select } = useChatSelection();

  return (ref: ChatRef) => {
    const chat = chatSelection(ref);
    if (embedded) return select(inPane(selected, chat) ?? asNextPlace(chat));
    if (!navigation.isFocused()) return;
    const address = selectionRoute(chat)!;
    const screens = navigation.getState()?.routes ?? [];
    const place = screens.findLastIndex(
      ({ name, params = {} }) =>
        routeHref({ pathname: `/${name}`, params: params as Record<string, string> }) ===
        routeHref(address),
    );
    if (place >= 0) return router.dismiss(screens.length - 1 - place);
    const beneath = inPane(shownInPane(), chat);
    if (!beneath) return router.push(address);
    router.dismissAll();
    requestPaneSelection(beneath);
  };
};
