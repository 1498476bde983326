/*
 * Leads from a profile to a chat without opening it a second time. In the pane it selects the
 * place found there, or the chat as the next place. As a screen it tries the stack first, then the
 * pane, and pushes a new screen only when neither has the chat.
 */
import { useNavigation, useRouter } from 'expo-router';

import type { ChatRef } from '@/store/chatKey';

import { asNextPlace, foundInPane, requestPaneSelection, useChatSelection } from './paneSelection';
import { chatSelection, routeHref, selectionRoute } from './routes';

/** For somebody's profile: opens their chat, or goes back to it where it is open already. */
export const useReturnToChat = (embedded = false) => {
  const router = useRouter();
  const navigation = useNavigation();
  const { select } = useChatSelection();

  return (ref: ChatRef) => {
    const chat = chatSelection(ref);
    if (embedded) return select(foundInPane(chat) ?? asNextPlace(chat));
    if (!navigation.isFocused()) return;
    const address = selectionRoute(chat);
    const screens = navigation.getState()?.routes ?? [];
    // Both sides become URLs, so names and parameters are compared at once; the topmost match
    // wins.
    const place = screens.findLastIndex(
      ({ name, params = {} }) =>
        routeHref({ pathname: `/${name}`, params: params as Record<string, string> }) ===
        routeHref(address),
    );
    // With the tabs, the chat and the profile open, place is 1, and 3 - 1 - 1 = 1 screen closes.
    if (place >= 0) return router.dismiss(screens.length - 1 - place);
    const beneath = foundInPane(chat);
    if (!beneath) return router.push(address);
    router.dismissAll();
    requestPaneSelection(beneath);
  };
};
