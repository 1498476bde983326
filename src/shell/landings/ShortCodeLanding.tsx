/*
 * Opens links that carry a short code. A code that holds an invite key goes to `InviteKeyLanding`;
 * any other is resolved on the server, and the resulting action either gives a route, joins a
 * group first, or ends in a failure. `NOTICES` turns that failure into what the user reads.
 */
import { Stack } from 'expo-router';
import type { ComponentProps } from 'react';

import { chatSurfaceRoute } from '@/navigation/routes';
import { useParams } from '@/navigation/useParams';
import { joinRoomByInvite, type RoomJoinResult } from '@/people/groups/requests';
import { useAppDispatch } from '@/store/hooks';

import { InviteKeyLanding } from './InviteKeyLanding';
import { LandingNotice } from './LandingNotice';
import { inviteKeyFromCode, resolveShortCode, shortCodeAction } from './links';
import { useFollowedLink, type FollowResult } from './useFollowedLink';

/**
 * The join reasons are taken from the request's own result type, so a reason added there makes
 * `NOTICES` fail to compile until it has a text.
 */
type Failure = 'outdated' | Extract<RoomJoinResult, { ok: false }>['reason'];
type Notice = Pick<ComponentProps<typeof LandingNotice>, 'icon' | 'title' | 'caption'>;

export const NOTICES: Record<Failure, Notice> = {
  disabled: {
    icon: 'link',
    title: 'Приглашения отключены',
    caption:
      'Ссылки-приглашения сейчас недоступны. Попробуйте позже или попросите добавить вас в группу вручную.',
  },
  error: {
    icon: 'wifi-off',
    title: 'Не удалось открыть',
    caption: 'Не получилось перейти по ссылке — проверьте связь и попробуйте ещё раз.',
  },
  outdated: {
    icon: 'download',
    title: 'Нужна свежая версия',
    caption:
      'Эта ссылка ведёт туда, что умеет только более новая версия приложения. Обновите его и откройте ссылку снова.',
  },
  invalid: {
    icon: 'link',
    title: 'Ссылка недействительна',
    caption: 'Эта ссылка недействительна, устарела или ведёт на то, что вам не показывают.',
  },
};

export function ShortCodeLanding() {
  const { code } = useParams();
  // Decided from the code alone, before anything is asked of the server.
  const inviteKey = inviteKeyFromCode(code);
  return inviteKey ? <InviteKeyLanding inviteKey={inviteKey} /> : <SharedLinkLanding code={code} />;
}

function SharedLinkLanding({ code }: { code: string }) {
  const dispatch = useAppDispatch();

  // Gives a route, a failure, or null when the result is no longer wanted.
  const follow = async (isWanted: () => boolean): Promise<FollowResult<Failure> | null> => {
    const action = shortCodeAction(await dispatch(resolveShortCode(code)));
    // Checked after the wait and before the switch, because `join` changes something on the
    // server: somebody who has left meanwhile shouldn't end up in the group.
    if (!isWanted()) return null;
    switch (action.do) {
      case 'open':
        // The action already carries its route, so it can serve as the result.
        return action;
      case 'retryable':
        return { failure: 'error' };
      case 'outdated':
        return { failure: 'outdated' };
      case 'dead':
        return { failure: 'invalid' };
      case 'join': {
        // Joining takes the code itself, not something from the resolved action. Success leads to
        // the group's chat by the returned `roomId`; a refusal passes its reason on as the
        // failure.
        const joined = await dispatch(joinRoomByInvite(code));
        return joined.ok
          ? { route: chatSurfaceRoute('group', joined.roomId) }
          : { failure: joined.reason };
      }
    }
  };
  // Without a code there is no path to give. Otherwise it is encoded, so that a slash within the
  // code, for example, becomes `%2F` and doesn't split the path.
  const { failure, isHidden, again, toChats } = useFollowedLink(
    code ? `/s/${encodeURIComponent(code)}` : null,
    follow,
  );
  if (isHidden) return null;

  const chats = { label: 'К чатам', onPress: toChats };
  // Only `error` can be cured by trying again, so there the retry comes first and the chats
  // second. For the other failures the chats are the one way on.
  return (
    <>
      <Stack.Screen options={{ title: 'Ссылка' }} />
      {failure ? (
        <LandingNotice
          {...NOTICES[failure]}
          action={failure === 'error' ? again : chats}
          secondaryAction={failure === 'error' ? chats : undefined}
        />
      ) : (
        <LandingNotice icon="link" caption="Открываем ссылку…" secondaryAction={chats} />
      )}
    </>
  );
}
