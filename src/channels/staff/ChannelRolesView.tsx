/*
 * Shows a channel's staff above a user search, so that an owner or admin can change roles and
 * appoint people. ChannelRolesView decides by the user's role whether Staff is mounted at all.
 * Staff joins the loaded staff list with the search results, and passes taps on to the menus of
 * useRoleMenus. A successful change isn't written here: the rows follow the store once the roles
 * are loaded again.
 */
import { useCallback, useMemo } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';

import { useCloseOnChatDeleted } from '@/chats/deletion/useCloseOnChatDeleted';
import { PaneOrScreen } from '@/navigation/PaneOrScreen';
import { PersonRow } from '@/people/PersonRow';
import { PeopleSearch } from '@/people/search/PeopleSearch';
import { useContactHints } from '@/people/search/useContactHints';
import { UserResultRow } from '@/people/search/UserResultRow';
import { useUserSearch } from '@/people/search/useUserSearch';
import type { UserSearchHit } from '@/people/types';
import { selectMyUserId } from '@/session/selectors';
import { chatKey } from '@/store/chatKey';
import { useAppSelector } from '@/store/hooks';
import { Card } from '@/ui/cards';
import { Icon } from '@/ui/controls';
import { useContentCap } from '@/ui/layout/Screen';
import { Text } from '@/ui/text';
import { theme, useTheme } from '@/ui/theme';
import { useHasPassed } from '@/ui/useHasPassed';
import { useStableFunctions } from '@/ui/useStableFunctions';

import { AdminsOnly } from '../AdminsOnly';
import { NoChannel } from '../NoChannel';
import type { ChannelRole, ChannelRoleEntry } from '../types';
import { useChannel } from '../useChannel';
import { mayChangeRole, ROLE_LABELS } from './roles';
import { useRoleMenus } from './useRoleMenus';
import { useStaff } from './useStaff';

interface ChannelRolesViewProps {
  channelId: number;
  embedded?: boolean;
  onBack?: () => void;
}

/** Who runs a channel, for those who may change that. */
export function ChannelRolesView({ channelId, embedded = false, onBack }: ChannelRolesViewProps) {
  const { channel, isMissing, role, isAdmin } = useChannel(channelId);
  useCloseOnChatDeleted(chatKey(channelId, 'channel'), embedded);
  // The order of the cases matters: a held channel without an admin role means a refusal, no
  // channel after an answer means that there is none, and anything else is still loading. The key
  // mounts Staff anew for another channel, so its state, such as isAsking, starts afresh.
  return (
    <PaneOrScreen title="Администрация" embedded={embedded} onBack={onBack}>
      {isAdmin ? (
        <Staff key={channelId} channelId={channelId} ownRole={role} />
      ) : channel ? (
        <AdminsOnly />
      ) : isMissing ? (
        <NoChannel />
      ) : (
        <Loading />
      )}
    </PaneOrScreen>
  );
}

interface StaffProps {
  channelId: number;
  ownRole: ChannelRole | null;
}

/**
 * Milliseconds before Loading shows its spinner; a wait that ends sooner shows none.
 */
const PATIENCE_MS = 400;

function Staff({ channelId, ownRole }: StaffProps) {
  const cap = useContentCap();
  // True can be fixed here because Staff is mounted only for an owner or admin.
  const { staff, isAsking } = useStaff(channelId, true);
  const search = useUserSearch();
  const { results, reset } = search;
  const { subtitle, sortKnownFirst } = useContactHints();
  const { changeRole, appoint, isChanging } = useRoleMenus(channelId, ownRole);
  const ownId = useAppSelector(selectMyUserId);
  // The asking is over, yet nobody is listed, which also happens when the request failed.
  const isSilent = !staff.length && !isAsking;
  // The user's own role is known from the channel itself, so it fills the gap: user 7 as admin
  // gives the single entry { userId: 7, role: 'admin' }. While the request is still running the
  // list stays empty, and the card shows Loading.
  const entries = useMemo(
    () => (isSilent && ownId && ownRole ? [{ userId: ownId, role: ownRole }] : staff),
    [isSilent, ownId, ownRole, staff],
  );

  // Leaves out the user and those already on the staff, whose roles are changed from their own
  // rows: results 3, 7 and 9 with own id 7 and 3 on the staff leave 9.
  const candidates = useMemo(() => {
    const taken = new Set([ownId, ...entries.map(({ userId }) => userId)]);
    return sortKnownFirst(results.filter(({ id }) => !taken.has(id)));
  }, [ownId, entries, results, sortKnownFirst]);

  // appoint is a new function at each render, so renderRow depends on choose in its place. reset
  // is handed over as onChosen, so the search is cleared once a role is picked, not when the menu
  // is merely opened.
  const { choose } = useStableFunctions({ choose: (hit: UserSearchHit) => appoint(hit, reset) });
  const renderRow = useCallback(
    (user: UserSearchHit) => (
      <UserResultRow
        user={user}
        subtitle={subtitle(user)}
        trailing={<Icon name="chevron-right" size={18} color="textMuted" />}
        onPress={choose}
      />
    ),
    [subtitle, choose],
  );

  // A row can be pressed only if it isn't the user's own and mayChangeRole agrees: an admin
  // reaches 'staff' entries, an owner 'admin' ones too. Loading in the card stands both for a
  // change under way and for a list still empty.
  return (
    <PeopleSearch
      search={search}
      placeholder="Поиск пользователя"
      people={candidates}
      renderRow={renderRow}
      header={
        <View style={[styles.staff, cap]}>
          <Card title="Администрация">
            {entries.map((entry, at) => (
              <StaffRow
                key={entry.userId}
                entry={entry}
                divided={at > 0}
                onPress={
                  entry.userId !== ownId && mayChangeRole(ownRole, entry.role)
                    ? changeRole
                    : undefined
                }
              />
            ))}
            {(isChanging || !entries.length) && <Loading />}
          </Card>
          <Text role="heading" variant="caption" weight="semibold" muted style={styles.title}>
            Добавить пользователя
          </Text>
        </View>
      }
    />
  );
}

interface StaffRowProps {
  entry: ChannelRoleEntry;
  divided: boolean;
  /** Missing where the user may change nothing. */
  onPress?: (entry: ChannelRoleEntry, name: string | null | undefined) => void;
}

function StaffRow({ entry, divided, onPress }: StaffRowProps) {
  const { userId, role } = entry;
  // Undefined until the user's record is in the store; loadChannelRoles asks for those of everyone
  // listed. Until then the row is titled by id, such as #42.
  const user = useAppSelector(({ users }) => users.entities.get(userId));
  return (
    <PersonRow
      photo={user?.avatar}
      name={user ? user.name || '' : '—'}
      title={user?.name || `#${userId}`}
      role={ROLE_LABELS[role]}
      roleColor="accent"
      onPress={() => onPress?.(entry, user?.name)}
      disabled={!onPress}
      divided={divided}
    />
  );
}

/** Answers mostly come sooner than it would be seen. */
function Loading() {
  const { color } = useTheme();
  // The hook stands left of &&, so it runs at every render, as hooks must; false draws nothing.
  return (
    useHasPassed(PATIENCE_MS) && <ActivityIndicator color={color.accent} style={styles.loading} />
  );
}

const { space } = theme;

const styles = StyleSheet.create({
  staff: { paddingHorizontal: space.lg, paddingTop: space.lg },
  title: { marginTop: space.xl, marginBottom: space.sm, marginHorizontal: space.lg },
  loading: { padding: space.xl },
});
