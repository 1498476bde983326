import { useState } from 'react';

import { CHAT_TITLE_MAX } from '@/lib/fieldLimits';
import { AvatarButton } from '@/media/avatar/AvatarButton';
import { pickAndUploadAvatar } from '@/media/avatar/pickAndUploadAvatar';
import { PaneOrScreen } from '@/navigation/PaneOrScreen';
import { useLeave } from '@/navigation/useLeave';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { Card, Form, FormLine } from '@/ui/cards';
import { HeaderButton } from '@/ui/controls';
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
  const room = useAppSelector(({ chats }) => chats.rooms[roomId]);
  /** Null until the user writes: up to then the field follows the name, whoever changes it. */
  const [typed, setTyped] = useState<string | null>(null);
  const [save, isSaving] = useOneAtATime(async () => {
    const name = typed?.trim();
    if (name && name !== room?.name) await dispatch(renameRoom(roomId, name));
    leave();
  });
  // The group gets it at once, also when the user leaves the editor meanwhile.
  const [changePhoto, isChangingPhoto] = useOneAtATime(async () => {
    const address = await dispatch(pickAndUploadAvatar());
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
            value={typed ?? room?.name ?? ''}
            onChangeText={setTyped}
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
