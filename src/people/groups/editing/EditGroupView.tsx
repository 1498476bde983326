/*
 * Edits a group's name and photo, each in its own way. The name is a draft that goes to the server
 * when the user confirms it, while a picked photo is applied straight away and is not part of the
 * draft. Each of the two actions has its own busy flag, so a running upload does not block saving
 * the name.
 */
import { CHAT_TITLE_MAX } from '@/lib/fieldLimits';
import { AvatarButton } from '@/media/avatar/AvatarButton';
import { pickAndUploadAvatar } from '@/media/avatar/pickAndUploadAvatar';
import { PaneOrScreen } from '@/navigation/PaneOrScreen';
import { useLeave } from '@/navigation/useLeave';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { Card, Form, FormLine } from '@/ui/cards';
import { HeaderButton } from '@/ui/controls';
import { useEntries } from '@/ui/useEntries';
import { useOneAtATime } from '@/ui/useOneAtATime';

import { changeRoomAvatar, renameRoom } from '../requests';

interface EditGroupViewProps {
  roomId: number;
  embedded?: boolean;
  onBack?: () => void;
}

export function EditGroupView({ roomId, embedded = false, onBack }: EditGroupViewProps) {
  const dispatch = useAppDispatch();
  const leave = useLeave({ embedded, onBack });
  // Can be undefined while the room is not in the store; the draft then starts with an empty name.
  const room = useAppSelector(({ chats }) => chats.rooms[roomId]);
  const { form, changes, enter, ...entries } = useEntries({ name: room?.name ?? '' }, leave);
  const [save, isSaving] = useOneAtATime(async () => {
    const { name } = changes;
    // Without a new name, or with an empty one, nothing is sent and the editor just closes. An
    // emptied field therefore never wipes the group's name.
    if (!name) return leave();
    const { ok } = await entries.save(() => dispatch(renameRoom(roomId, name)));
    // Reached only when the rename went through.
    if (ok) entries.finish();
  });
  // The group gets it at once, also when the user leaves the editor meanwhile.
  const [changePhoto, isChangingPhoto] = useOneAtATime(async () => {
    const address = await dispatch(pickAndUploadAvatar());
    // Without an address there is nothing to set, and the group keeps its photo.
    if (address) await dispatch(changeRoomAvatar(roomId, address));
  });

  return (
    <PaneOrScreen
      title={embedded ? 'Изменить группу' : ''}
      embedded={embedded}
      left={<HeaderButton label="Отмена" onPress={leave} />}
      right={<HeaderButton label="Готово" onPress={() => void save()} busy={isSaving} />}
    >
      <Form>
        <AvatarButton
          uri={room?.avatar}
          name={room?.name}
          label="Изменить фотографию"
          busy={isChangingPhoto}
          onPress={() => void changePhoto()}
        />
        <Card>
          <FormLine
            value={form.name}
            onChangeText={(name) => enter({ name })}
            placeholder="Название группы"
            maxLength={CHAT_TITLE_MAX}
            // Nobody knows yet what would be changed.
            disabled={!room || isSaving}
          />
        </Card>
      </Form>
    </PaneOrScreen>
  );
}
