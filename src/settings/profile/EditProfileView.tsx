/*
 * Draws the form in which users edit their own profile, either as a screen or as a pane inside
 * another one. The form's state lives in useProfileEditor, which is called once here and handed
 * down to Photo and Facts, so that their edits land in the same set of changes. Edits go in
 * through enter, and a finished save comes back through onDone, which leaves the screen. If the
 * user tries to leave while something is unsaved or uploading, a sheet asks first, and a ref
 * remembers where they were heading, so that a save that ends meanwhile can still take them there.
 */
import { useRef } from 'react';

import { PROFILE_BIO_MAX, PROFILE_NAME_MAX } from '@/lib/fieldLimits';
import { AvatarButton } from '@/media/avatar/AvatarButton';
import { DirtyBackGuard } from '@/navigation/editors/DirtyBackGuard';
import { PaneOrScreen } from '@/navigation/PaneOrScreen';
import { useLeave } from '@/navigation/useLeave';
import { dismissKeyboard } from '@/platform/typing/keyboard';
import { useAppSelector } from '@/store/hooks';
import { Card, CardField, FieldRow, Form, FormLine } from '@/ui/cards';
import { HeaderButton } from '@/ui/controls';
import { useDismissActionSheet, useKeyboardSafeSheet } from '@/ui/sheet';
import { CANCEL } from '@/ui/sheet/buttons';

import { AccountRows } from './AccountRows';
import { maskBirthdayInput } from './birthday';
import { OwnChannels } from './OwnChannels';
import { SexChoice } from './SexChoice';
import { useProfileEditor } from './useProfileEditor';

/**
 * The same limit as in the text for CAREER_TOO_LONG in profileErrors, which names 200 characters
 * to the user; change the two together.
 */
const CAREER_MAX = 200;
const CHANGE_PHOTO = 'Изменить фотографию';

interface EditProfileViewProps {
  embedded?: boolean;
  onBack?: () => void;
}

/** Where users say who they are. */
export function EditProfileView({ embedded = false, onBack }: EditProfileViewProps) {
  const showSheet = useKeyboardSafeSheet();
  const leave = useLeave({ embedded, onBack, fallback: '/(app)/(tabs)/settings' });
  const closeSheet = useDismissActionSheet();
  /** Where the user was going when the question came that is open now. */
  const wayOn = useRef<(() => void) | null>(null);

  // Runs when the editor has nothing left to save. If the question about dropping changes is still
  // open, wayOn holds a function: the sheet is closed and the user goes where they were heading.
  // Otherwise wayOn is null and the screen is left the ordinary way.
  const finish = () => {
    const goOn = wayOn.current;
    // There is nothing left to lose.
    if (goOn) closeSheet();
    (goOn ?? leave)();
  };
  const editor = useProfileEditor({ onDone: finish, onError: showSheet });
  const { form, isDirty, isSaving, isUploading, enter, revert } = editor;

  // Called with a way on when the back guard has stopped somebody, and without one by the cancel
  // button. In the second case confirming only resets the form and the user stays, since goOn is
  // undefined.
  const askToRevert = (goOn?: () => void) => {
    // Shared by both buttons and the sheet's last argument, so that a question once answered can't
    // steer a later finish.
    const answer = () => {
      wayOn.current = null;
    };
    showSheet(
      'Сбросить изменения?',
      'Всё, что вы изменили, будет потеряно.',
      [
        {
          text: 'Сбросить',
          style: 'destructive',
          // The changes are dropped before moving on, so that the user doesn't leave with an edit
          // or an upload still pending.
          onPress: () => {
            answer();
            revert();
            goOn?.();
          },
        },
        { text: 'Отмена', style: 'cancel', onPress: answer },
      ],
      undefined,
      undefined,
      answer,
    );
    // Set only after showSheet, because an answer called while the sheet is being opened would
    // otherwise wipe it. Falling back to leave keeps the ref filled even for the cancel button,
    // which is how finish knows that there is a sheet to close.
    wayOn.current = goOn ?? leave;
  };

  const save = () => {
    dismissKeyboard();
    void editor.save();
  };

  return (
    <PaneOrScreen
      title={embedded ? 'Мой профиль' : ''}
      embedded={embedded}
      onBack={leave}
      left={isDirty && <HeaderButton label="Отмена" onPress={() => askToRevert()} />}
      right={
        isDirty && (
          <HeaderButton label="Готово" busy={isSaving} disabled={isUploading} onPress={save} />
        )
      }
    >
      <DirtyBackGuard dirty={isDirty || isUploading} onBlocked={askToRevert} />
      <Form>
        <Photo editor={editor} />
        <Facts editor={editor} />
        <Card>
          <FormLine
            multiline
            placeholder="О себе"
            value={form.bio}
            maxLength={PROFILE_BIO_MAX}
            onChangeText={(bio) => enter({ bio })}
          />
        </Card>
        <AccountRows name={form.name} />
        <OwnChannels />
      </Form>
    </PaneOrScreen>
  );
}

/**
 * The parts get the editor from above rather than calling the hook themselves, which would give
 * each part a separate form.
 */
interface PartProps {
  editor: ReturnType<typeof useProfileEditor>;
}

function Facts({ editor: { form, enter } }: PartProps) {
  return (
    <Card>
      <FieldRow label="Имя">
        <CardField
          placeholder="Имя"
          value={form.name}
          maxLength={PROFILE_NAME_MAX}
          onChangeText={(name) => enter({ name })}
        />
      </FieldRow>
      <FieldRow label="Фамилия" divided>
        <CardField
          placeholder="Фамилия"
          value={form.lastname}
          maxLength={PROFILE_NAME_MAX}
          onChangeText={(lastname) => enter({ lastname })}
        />
      </FieldRow>
      <FieldRow label="День рождения" divided>
        <CardField
          accessibilityLabel="День рождения"
          placeholder="ДД.ММ.ГГГГ"
          value={form.birthday}
          maxLength={10}
          keyboardType="numeric"
          onChangeText={(text) => enter({ birthday: maskBirthdayInput(text, form.birthday) })}
        />
      </FieldRow>
      <FieldRow label="Карьера" divided>
        <CardField
          accessibilityLabel="Карьера"
          placeholder="Кем работаете"
          value={form.career}
          maxLength={CAREER_MAX}
          onChangeText={(career) => enter({ career })}
        />
      </FieldRow>
      <FieldRow label="Пол" divided>
        <SexChoice isMale={form.isMale} onChange={(isMale) => enter({ isMale })} />
      </FieldRow>
    </Card>
  );
}

/**
 * The picture shown is the editor's photo, while the entry for deleting depends on form.avatar,
 * the address that stands in the form.
 */
function Photo({ editor }: PartProps) {
  const { form, user, photo, isUploading, enter, changePhoto } = editor;
  const showSheet = useKeyboardSafeSheet();
  const isFresh = useAppSelector(({ auth }) => auth.freshProfile);

  const openMenu = () =>
    showSheet(undefined, undefined, [
      { text: CHANGE_PHOTO, onPress: () => void changePhoto() },
      ...(form.avatar
        ? [
            {
              text: 'Удалить фотографию',
              style: 'destructive' as const,
              // An empty string is a change of its own, unlike undefined: buildProfileChanges
              // turns it into an empty logo, and photo shows it instead of falling back to the
              // saved picture.
              onPress: () => enter({ avatar: '' }),
            },
          ]
        : []),
      CANCEL,
    ]);

  return (
    <AvatarButton
      uri={photo}
      name={isFresh ? null : user?.name}
      label={CHANGE_PHOTO}
      busy={isUploading}
      onPress={openMenu}
    />
  );
}
