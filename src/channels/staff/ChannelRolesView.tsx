import { useCallback, useEffect, useMemo, useRef } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';

import { useCloseOnChatDeleted } from '@/chats/deletion/useCloseOnChatDeleted';
import { PaneOrScreen } from '@/navigation/PaneOrScreen';
import { PersonRow } from '@/people/PersonRow';
import { NoResults } from '@/people/search/NoResults';
import { isSearchable } from '@/people/search/rules';
import { SearchField } from '@/people/search/SearchField';
import { useContactHints } from '@/people/search/useContactHints';
import { UserResultRow } from '@/people/search/UserResultRow';
import { useUserSearch } from '@/people/search/useUserSearch';
import type { UserSearchHit } from '@/people/types';
import { selectMyUserId } from '@/session/selectors';
import { chatKey } from '@/store/chatKey';
import { useAppSelector } from '@/store/hooks';
import { Card, CardPart } from '@/ui/cards';
import { Icon } from '@/ui/controls';
import { useContentCap } from '@/ui/layout/Screen';
import { RowList, useReveal } from '@/ui/list/RowList';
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

const PATIENCE_MS = 400;

const keyOf = ({ id }: UserSearchHit) => String(id);

function Staff({ channelId, ownRole }: StaffProps) {
  const cap = useContentCap();
  const entries = useStaff(channelId, true);
  const { query, results, loading, onChangeText, reset } = useUserSearch();
  const { subtitle, sortKnownFirst } = useContactHints();
  const { changeRole, appoint, isChanging } = useRoleMenus(channelId, ownRole);
  const ownId = useAppSelector(selectMyUserId);

  const candidates = useMemo(() => {
    const taken = new Set([ownId, ...entries.map(({ userId }) => userId)]);
    return sortKnownFirst(results.filter(({ id }) => !taken.has(id)));
  }, [ownId, entries, results, sortKnownFirst]);

  const { choose } = useStableFunctions({ choose: (hit: UserSearchHit) => appoint(hit, reset) });
  const renderRow = useCallback(
    (user: UserSearchHit) => (
      <CardPart>
        <UserResultRow
          user={user}
          subtitle={subtitle(user)}
          trailing={<Icon name="chevron-right" size={18} color="textMuted" />}
          onPress={choose}
        />
      </CardPart>
    ),
    [subtitle, choose],
  );

  return (
    <RowList
      items={candidates}
      keyOf={keyOf}
      renderRow={renderRow}
      header={
        <View>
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
          <FirstResults count={isSearchable(query) ? candidates.length : undefined} />
          <CardPart end="top">
            <SearchField
              value={query}
              onChangeText={onChangeText}
              placeholder="Поиск пользователя"
            />
          </CardPart>
        </View>
      }
      empty={
        isSearchable(query) ? (
          <CardPart>
            <NoResults loading={loading} compact />
          </CardPart>
        ) : undefined
      }
      footer={<CardPart end="bottom" />}
      keyboardDismissMode="on-drag"
    />
  );
}

/** Brings them into sight together with the field, however many people stand above it. */
function FirstResults({ count }: { count?: number }) {
  const place = useRef<View>(null);
  const reveal = useReveal();
  useEffect(() => {
    if (count !== undefined) reveal(place.current);
  }, [count, reveal]);
  return (
    <View>
      <View ref={place} collapsable={false} style={styles.firstResults} />
    </View>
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
  return (
    useHasPassed(PATIENCE_MS) && <ActivityIndicator color={color.accent} style={styles.loading} />
  );
}

const { space } = theme;

const styles = StyleSheet.create({
  staff: { paddingHorizontal: space.lg, paddingTop: space.lg },
  title: { marginTop: space.xl, marginBottom: space.sm, marginHorizontal: space.lg },
  firstResults: { position: 'absolute', width: 1, height: 260, pointerEvents: 'none' },
  loading: { padding: space.xl },
});
