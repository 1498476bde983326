import { useCallback, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { CHAT_TITLE_MAX } from '@/lib/fieldLimits';
import { AvatarButton } from '@/media/avatar/AvatarButton';
import { pickAndUploadAvatar } from '@/media/avatar/pickAndUploadAvatar';
import { PaneOrScreen } from '@/navigation/PaneOrScreen';
import { selectMyUserId } from '@/session/selectors';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { HeaderButton } from '@/ui/controls';
import { FormField } from '@/ui/controls/FormField';
import { useContentCap } from '@/ui/layout/Screen';
import { RowList } from '@/ui/list/RowList';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';
import { useOneAtATime } from '@/ui/useOneAtATime';

import { useCreation } from './useCreation';
import { createRoom } from '../groups/requests';
import { CheckCircle } from '../search/CheckCircle';
import { NoResults } from '../search/NoResults';
import { isSearchable } from '../search/rules';
import { SearchField } from '../search/SearchField';
import { useContactHints } from '../search/useContactHints';
import { UserResultRow } from '../search/UserResultRow';
import { useUserSearch } from '../search/useUserSearch';
import type { UserSearchHit } from '../types';

const keyOf = ({ id }: UserSearchHit) => String(id);

export function NewGroupScreen() {
  const cap = useContentCap();
  const [name, setName] = useState('');
  const { photo, isUploading, changePhoto } = usePhoto();
  const { chosen, toggle } = useChosen();
  const { create, isCreating, isFixed } = useCreation('group');
  const { query, results, loading, onChangeText } = useUserSearch();
  const { subtitle, sortKnownFirst } = useContactHints();
  const ownId = useAppSelector(selectMyUserId);
  const people = useMemo(
    () => sortKnownFirst(results.filter(({ id }) => id !== ownId)),
    [sortKnownFirst, results, ownId],
  );

  const submit = () => {
    const members = [...chosen].sort((a, b) => a - b);
    void create(createRoom(name.trim(), members, photo));
  };
  const renderRow = useCallback(
    (user: UserSearchHit) => (
      <UserResultRow
        user={user}
        subtitle={subtitle(user)}
        trailing={<CheckCircle checked={chosen.has(user.id)} />}
        onPress={toggle}
        disabled={isFixed}
      />
    ),
    [subtitle, chosen, toggle, isFixed],
  );

  return (
    <PaneOrScreen
      title="Новая группа"
      background="surface"
      right={
        <HeaderButton
          label="Создать"
          onPress={submit}
          // Without its photo the group would come out other than it was meant.
          disabled={!name.trim() || isUploading}
          busy={isCreating}
        />
      }
    >
      <View style={[styles.list, cap]}>
        <RowList
          items={people}
          keyOf={keyOf}
          renderRow={renderRow}
          header={
            <View>
              <View style={styles.form}>
                <AvatarButton
                  uri={photo}
                  name={name}
                  size={72}
                  fallbackIcon={name.trim() ? undefined : 'users'}
                  label={photo ? 'Изменить фото' : 'Добавить фото'}
                  onPress={() => void changePhoto()}
                  busy={isUploading}
                  disabled={isFixed}
                />
                <FormField
                  value={name}
                  onChangeText={setName}
                  placeholder="Название группы"
                  maxLength={CHAT_TITLE_MAX}
                  editable={!isFixed}
                />
                {chosen.size > 0 && <Text muted>Участников выбрано: {chosen.size}</Text>}
              </View>
              <SearchField
                value={query}
                onChangeText={onChangeText}
                placeholder="Добавить участников"
              />
            </View>
          }
          empty={isSearchable(query) ? <NoResults loading={loading} /> : undefined}
          keyboardDismissMode="on-drag"
        />
      </View>
    </PaneOrScreen>
  );
}

/** Uploaded at once, though the group doesn't exist yet. */
const usePhoto = () => {
  const dispatch = useAppDispatch();
  const [photo, setPhoto] = useState('');
  const [changePhoto, isUploading] = useOneAtATime(async () => {
    const address = await dispatch(pickAndUploadAvatar());
    if (address) setPhoto(address);
  });
  return { photo, isUploading, changePhoto };
};

/** Whoever is chosen stays so when the search shows others. */
const useChosen = () => {
  const [chosen, setChosen] = useState<ReadonlySet<number>>(new Set());
  const toggle = useCallback(
    ({ id }: UserSearchHit) =>
      setChosen((before) => {
        const after = new Set(before);
        if (!after.delete(id)) after.add(id);
        return after;
      }),
    [],
  );
  return { chosen, toggle };
};

const styles = StyleSheet.create({
  list: { flex: 1 },
  form: { gap: theme.space.lg, paddingHorizontal: theme.space.lg, paddingVertical: theme.space.lg },
});
