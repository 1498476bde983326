/*
 * Gathers a name, a photo and members for a new group and passes them to `useCreation`, which
 * creates the group and opens it. The photo is uploaded when it is picked, so the form holds just
 * its address, and creation waits for an upload under way. The chosen ids are kept apart from the
 * search results, and each drawn row is looked up among them. While the creation runs, and after
 * it has succeeded, the name, the photo and the rows are locked.
 */
import { useCallback, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { CHAT_TITLE_MAX } from '@/lib/fieldLimits';
import { AvatarButton } from '@/media/avatar/AvatarButton';
import { pickAndUploadAvatar } from '@/media/avatar/pickAndUploadAvatar';
import { PaneOrScreen } from '@/navigation/PaneOrScreen';
import { selectMyUserId } from '@/session/selectors';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { Card, FormLine } from '@/ui/cards';
import { HeaderButton } from '@/ui/controls';
import { useContentCap } from '@/ui/layout/Screen';
import { theme } from '@/ui/theme';
import { useOneAtATime } from '@/ui/useOneAtATime';

import { useCreation } from './useCreation';
import { createRoom } from '../groups/requests';
import { CheckCircle } from '../search/CheckCircle';
import { PeopleSearch } from '../search/PeopleSearch';
import { useContactHints } from '../search/useContactHints';
import { UserResultRow } from '../search/UserResultRow';
import { useUserSearch } from '../search/useUserSearch';
import type { UserSearchHit } from '../types';

export function NewGroupScreen() {
  const cap = useContentCap();
  const [name, setName] = useState('');
  const { photo, isUploading, changePhoto } = usePhoto();
  const { chosen, toggle } = useChosen();
  const { create, seen, isCreating, isFixed } = useCreation('group');
  const search = useUserSearch();
  const { results } = search;
  const { subtitle, sortKnownFirst } = useContactHints();
  const ownId = useAppSelector(selectMyUserId);
  // The user's own account is left out, so it can't be chosen as a member.
  const people = useMemo(
    () => sortKnownFirst(results.filter(({ id }) => id !== ownId)),
    [sortKnownFirst, results, ownId],
  );

  const submit = () => {
    // A set keeps the order of the presses. Sorted by number, the choice 10, 9, 2 goes as 2, 9,
    // 10; the default sort would compare text and put 10 first.
    const members = [...chosen].sort((a, b) => a - b);
    void create(createRoom(name.trim(), members, photo, seen));
  };
  // `chosen` is among the dependencies so that a toggled row gets its new check mark.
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
      <PeopleSearch
        search={search}
        placeholder="Добавить участников"
        people={people}
        renderRow={renderRow}
        header={
          <View style={[styles.form, cap]}>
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
            <Card note={chosen.size ? `Участников выбрано: ${chosen.size}` : undefined}>
              <FormLine
                value={name}
                onChangeText={setName}
                placeholder="Название группы"
                maxLength={CHAT_TITLE_MAX}
                disabled={isFixed}
              />
            </Card>
          </View>
        }
      />
    </PaneOrScreen>
  );
}

/** Uploaded at once, though the group doesn't exist yet. */
const usePhoto = () => {
  const dispatch = useAppDispatch();
  const [photo, setPhoto] = useState('');
  const [changePhoto, isUploading] = useOneAtATime(async () => {
    const address = await dispatch(pickAndUploadAvatar());
    // Without an address the photo shown so far stays.
    if (address) setPhoto(address);
  });
  return { photo, isUploading, changePhoto };
};

/** Whoever is chosen stays so when the search shows others. */
const useChosen = () => {
  const [chosen, setChosen] = useState<ReadonlySet<number>>(new Set());
  // Works from `before` and so needs no dependencies: two quick presses both count, and
  // `renderRow` gets the same function each time.
  const toggle = useCallback(
    ({ id }: UserSearchHit) =>
      setChosen((before) => {
        // A copy, because React compares states by identity and wouldn't redraw for the same set
        // changed in place.
        const after = new Set(before);
        // `delete` tells whether the id was there: pressing 5 turns {5, 8} into {8}, and pressing
        // it again gives {8, 5}.
        if (!after.delete(id)) after.add(id);
        return after;
      }),
    [],
  );
  return { chosen, toggle };
};

const styles = StyleSheet.create({
  form: { gap: theme.space.xl, paddingVertical: theme.space.xl, paddingHorizontal: theme.space.lg },
});
