/*
 * Lets the user search for people, tick several and add them to a group in one go. The search
 * supplies the hits, the group's members are taken out of them, and the ticks are kept apart from
 * both, so a new query does not lose them. The header button shows how many are ticked, sends them
 * all together and then leaves the view. While that runs, the rows cannot be toggled.
 */
import { useCallback, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { PaneOrScreen } from '@/navigation/PaneOrScreen';
import { useLeave } from '@/navigation/useLeave';
import { CheckCircle } from '@/people/search/CheckCircle';
import { NoResults } from '@/people/search/NoResults';
import { isSearchable } from '@/people/search/rules';
import { SearchField } from '@/people/search/SearchField';
import { useContactHints } from '@/people/search/useContactHints';
import { UserResultRow } from '@/people/search/UserResultRow';
import { useUserSearch } from '@/people/search/useUserSearch';
import type { UserSearchHit } from '@/people/types';
import { useAppDispatch } from '@/store/hooks';
import { HeaderButton } from '@/ui/controls';
import { useContentCap } from '@/ui/layout/Screen';
import { RowList } from '@/ui/list/RowList';
import { useOneAtATime } from '@/ui/useOneAtATime';
import { useStableFunctions } from '@/ui/useStableFunctions';

import { addUsersToRoom } from '../requests';
import { useGroupMembers } from '../useGroupMembers';

interface AddMembersViewProps {
  roomId: number;
  embedded?: boolean;
  onBack?: () => void;
}

const keyOf = ({ id }: UserSearchHit) => String(id);

export function AddMembersView({ roomId, embedded = false, onBack }: AddMembersViewProps) {
  const dispatch = useAppDispatch();
  const cap = useContentCap();
  const leave = useLeave({ embedded, onBack });
  const { query, results, loading, onChangeText } = useUserSearch();
  const { subtitle, sortKnownFirst } = useContactHints();
  const { chosen, toggle } = useChosen(roomId);
  // The view is left only once the request has settled, so the button can show that it is busy
  // until then.
  const [add, isAdding] = useOneAtATime(async () => {
    await dispatch(addUsersToRoom(roomId, chosen));
    leave();
  });

  const members = useGroupMembers(roomId);
  // With members 1 and 2, hits 1, 3 and 4, and 3 ticked, the rows are 3 and 4. When 3 turns up
  // among the members, its row stays because it is still ticked.
  const candidates = useMemo(() => {
    const inGroup = new Set(members);
    // While they are being added nobody goes from under the eyes.
    return sortKnownFirst(results.filter(({ id }) => !inGroup.has(id) || chosen.includes(id)));
  }, [members, chosen, results, sortKnownFirst]);

  // Depends on the ticks, so each change of them gives the list a new function and the circles are
  // drawn afresh.
  const renderRow = useCallback(
    (user: UserSearchHit) => (
      <UserResultRow
        user={user}
        subtitle={subtitle(user)}
        trailing={<CheckCircle checked={chosen.includes(user.id)} />}
        onPress={toggle}
        disabled={isAdding}
      />
    ),
    [subtitle, chosen, toggle, isAdding],
  );

  return (
    <PaneOrScreen
      title="Добавить участников"
      embedded={embedded}
      onBack={onBack}
      background="surface"
      right={
        <HeaderButton
          label={chosen.length ? `Добавить · ${chosen.length}` : 'Добавить'}
          onPress={() => void add()}
          disabled={!chosen.length}
          busy={isAdding}
        />
      }
    >
      <View style={[styles.column, cap]}>
        <SearchField value={query} onChangeText={onChangeText} placeholder="Поиск пользователя" />
        <RowList
          items={candidates}
          keyOf={keyOf}
          renderRow={renderRow}
          empty={isSearchable(query) ? <NoResults loading={loading} /> : undefined}
          keyboardDismissMode="on-drag"
        />
      </View>
    </PaneOrScreen>
  );
}

/** Their ids in ascending order. Whoever is chosen stays so when the search shows others. */
const useChosen = (roomId: number) => {
  // Holds ids only, as the hits they came from may be gone from the results by the time they are
  // added.
  const [chosen, setChosen] = useState<readonly number[]>([]);
  // Works from the previous state and not from a captured one, so quick taps in a row all count.
  // From [10], tapping 9 gives [9, 10], and tapping 10 then leaves [9]. The numeric comparison is
  // needed because a plain sort compares as text and would put 10 before 9.
  const { toggle } = useStableFunctions({
    toggle: ({ id }: UserSearchHit) =>
      setChosen((before) =>
        before.includes(id)
          ? before.filter((other) => other !== id)
          : [...before, id].sort((a, b) => a - b),
      ),
  });
  return { chosen, toggle };
};

const styles = StyleSheet.create({ column: { flex: 1 } });
