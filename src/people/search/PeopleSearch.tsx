import { useCallback, useEffect, useRef, type ReactElement, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useKeyboardHeight } from '@/platform/typing/keyboard';
import { CardPart } from '@/ui/cards';
import { RowList, useReveal } from '@/ui/list/RowList';

import type { UserSearchHit } from '../types';
import { NoResults } from './NoResults';
import { isSearchable } from './rules';
import { SearchField } from './SearchField';
import type { useUserSearch } from './useUserSearch';

interface PeopleSearchProps {
  search: Pick<ReturnType<typeof useUserSearch>, 'query' | 'loading' | 'onChangeText'>;
  placeholder: string;
  people: readonly UserSearchHit[];
  /** Keeps its identity as long as the rows stay as they are. */
  renderRow: (person: UserSearchHit) => ReactElement;
  /** What the screen shows above. */
  header: ReactNode;
}

const keyOf = ({ id }: UserSearchHit) => String(id);

/** A card in which one looks for people, on a screen that has more than that. */
export function PeopleSearch({ search, placeholder, people, ...parts }: PeopleSearchProps) {
  const { header, renderRow } = parts;
  const { query, loading, onChangeText } = search;
  const isAsked = isSearchable(query);
  const renderInCard = useCallback(
    (person: UserSearchHit) => <CardPart>{renderRow(person)}</CardPart>,
    [renderRow],
  );
  const nobody = (
    <CardPart>
      <NoResults loading={loading} compact />
    </CardPart>
  );
  return (
    <AboveKeyboard>
      <RowList
        items={people}
        keyOf={keyOf}
        renderRow={renderInCard}
        header={
          <View>
            {header}
            <FirstResults count={isAsked ? people.length : undefined} />
            <CardPart end="top">
              <SearchField value={query} onChangeText={onChangeText} placeholder={placeholder} />
            </CardPart>
          </View>
        }
        empty={isAsked ? nobody : undefined}
        footer={<CardPart end="bottom" />}
        keyboardDismissMode="on-drag"
      />
    </AboveKeyboard>
  );
}

/** A list that reached below it would take what the keyboard covers for visible. */
function AboveKeyboard({ children }: { children: ReactNode }) {
  const { bottom } = useSafeAreaInsets();
  const covered = Math.max(0, useKeyboardHeight() - bottom);
  return <View style={[styles.fill, { paddingBottom: covered }]}>{children}</View>;
}

/** Brings them into sight together with the field, however much stands above it. */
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

const styles = StyleSheet.create({
  fill: { flex: 1 },
  firstResults: { position: 'absolute', width: 1, height: 260, pointerEvents: 'none' },
});
