/*
 * Turns a link with a handle into a route: it resolves the handle on the server, and
 * `handleTargetRoute` picks the screen for what was found. `useFollowedLink` is given the link's
 * path and this work, and returns what the component draws from: the failure, whether to hide, and
 * the ways onwards.
 */
import { Stack } from 'expo-router';

import { sanitizeStartPayload, sanitizePostParam } from '@/navigation/routeParams';
import { useParams } from '@/navigation/useParams';
import { handleTargetRoute } from '@/people/handles/handleTargetRoute';
import { resolveHandle } from '@/people/handles/requests';
import { useAppDispatch } from '@/store/hooks';

import { LandingNotice } from './LandingNotice';
import { handleLinkPath, type HandleLink } from './links';
import { useFollowedLink } from './useFollowedLink';

export function HandleLanding() {
  const dispatch = useAppDispatch();
  // The cast checks nothing at run time. `start` and `post` are still raw text from the address,
  // which is why they go through their sanitizers below.
  const link = useParams() as unknown as HandleLink;
  const { handle } = link;

  const { failure, isHidden, again, toChats } = useFollowedLink(handleLinkPath(link), async () => {
    const target = await dispatch(resolveHandle(handle));
    const route =
      target &&
      handleTargetRoute(target, handle, {
        start: sanitizeStartPayload(link.start),
        post: sanitizePostParam(link.post),
      });
    // An unresolved handle and a target without a route end alike, as `notFound`; the caption
    // below therefore names several possible causes.
    return route ? { route } : { failure: 'notFound' };
  });
  if (isHidden) return null;

  // Offered while the link is still being opened, too, so a slow answer holds nobody here.
  const chats = { label: 'К чатам', onPress: toChats };
  return (
    <>
      <Stack.Screen options={{ title: handle ? `@${handle}` : 'Ссылка' }} />
      {failure ? (
        <LandingNotice
          icon="search"
          title="Здесь никого нет"
          caption={`Не получилось открыть @${handle}: имя свободно, ссылка устарела или нет связи.`}
          action={again}
          secondaryAction={chats}
        />
      ) : (
        <LandingNotice icon="at-sign" caption={`Открываем @${handle}…`} secondaryAction={chats} />
      )}
    </>
  );
}
