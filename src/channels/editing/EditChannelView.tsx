/*
 * Lays out the settings form of a channel and leaves the state and requests to useChannelEditor.
 * The channel comes in through useChannel, passes into the editor hook, and returns as form values
 * that the fields show and change through enter. The header button saves text and handle together,
 * while the handle field can also save by itself; photo and deletion act without the header
 * button. Visitors without the role, or with a link to a missing channel, get a note in place of
 * the form.
 */
import { useCloseOnChatDeleted } from '@/chats/deletion/useCloseOnChatDeleted';
import { CHANNEL_DESCRIPTION_MAX, CHAT_TITLE_MAX } from '@/lib/fieldLimits';
import { AvatarButton } from '@/media/avatar/AvatarButton';
import { useOpenEditor } from '@/navigation/openFunctions';
import { PaneOrScreen } from '@/navigation/PaneOrScreen';
import { useLeave } from '@/navigation/useLeave';
import { handleNote } from '@/people/handles/handleNote';
import { channelHandleErrorText } from '@/people/handles/rules';
import { dismissKeyboard } from '@/platform/typing/keyboard';
import { chatKey } from '@/store/chatKey';
import { Card, Form, FormLine, NavRow, SwitchRow, TileRow } from '@/ui/cards';
import { Divider, HeaderButton } from '@/ui/controls';
import { AS_TYPED } from '@/ui/controls/FormField';
import { useKeyboardSafeSheet } from '@/ui/sheet';
import { confirmButtons } from '@/ui/sheet/buttons';

import { AdminsOnly } from '../AdminsOnly';
import { NoChannel } from '../NoChannel';
import { useChannel } from '../useChannel';
import { useChannelEditor } from './useChannelEditor';

interface EditChannelViewProps {
  channelId: number;
  embedded?: boolean;
  onBack?: () => void;
}

/**
 * Only the states without an error have their words here; the wording of errors comes from
 * channelHandleErrorText.
 */
const HANDLE_TEXTS = {
  free: 'Свободно',
  checking: 'Проверяем…',
  hint: 'Публичное имя канала: по нему канал находят в поиске и открывают по ссылке.',
};

/** The settings of a channel, for those in charge of it. */
export function EditChannelView({ channelId, embedded = false, onBack }: EditChannelViewProps) {
  const { channel, isMissing, isAdmin, isOwner } = useChannel(channelId);
  const leave = useLeave({ embedded, onBack });
  useCloseOnChatDeleted(chatKey(channelId, 'channel'), embedded);
  // Passing leave as onDone makes a completed save close the screen exactly as the back button
  // does.
  const editor = useChannelEditor({ channelId, channel, onDone: leave });
  const { form, handle, isSaving, isPhotoBusy, enter } = editor;

  // Whoever gets the role back finds what they had entered.
  if (isMissing || (channel && !isAdmin)) {
    // All hooks stand above this return, so the editor keeps its state while the note is shown,
    // and React sees the same hook order on every render. A channel that is merely still loading
    // doesn't end up here: the form shows with empty values, and canSave keeps the header button
    // disabled until the channel arrives.
    return (
      <PaneOrScreen title="Настройки канала" embedded={embedded} onBack={leave}>
        {isMissing ? <NoChannel /> : <AdminsOnly />}
      </PaneOrScreen>
    );
  }
  const save = () => {
    dismissKeyboard();
    void editor.save();
  };
  return (
    <PaneOrScreen
      title="Настройки канала"
      embedded={embedded}
      onBack={leave}
      right={
        <HeaderButton label="Сохранить" disabled={!editor.canSave} busy={isSaving} onPress={save} />
      }
    >
      <Form>
        <AvatarButton
          uri={channel?.avatar}
          name={channel?.title}
          size={88}
          label="Изменить фото"
          busy={isPhotoBusy}
          onPress={() => void editor.changePhoto()}
        />
        <Card>
          <FormLine
            placeholder="Название канала"
            maxLength={CHAT_TITLE_MAX}
            value={form.title}
            onChangeText={(title) => enter({ title })}
          />
          <Divider />
          <FormLine
            placeholder="Описание (необязательно)"
            multiline
            maxLength={CHANNEL_DESCRIPTION_MAX}
            value={form.description}
            onChangeText={(description) => enter({ description })}
          />
        </Card>
        <Card title="Имя канала" {...handleNote(handle, HANDLE_TEXTS, channelHandleErrorText)}>
          <FormLine
            prefix="@"
            placeholder="имя_канала"
            {...AS_TYPED}
            value={handle.value}
            onChangeText={handle.onChange}
            disabled={handle.isSaving}
            onSave={
              handle.canSave && !handle.isSaving
                ? () => {
                    dismissKeyboard();
                    // Saves the handle alone and leaves the screen open. The header button ends in
                    // the same handle.save, which joins a save already under way, so using both
                    // sends one request. While nothing can be saved, or a save is running, onSave
                    // is undefined.
                    void handle.save();
                  }
                : undefined
            }
          />
        </Card>
        <Card note="Разрешить подписчикам комментировать посты канала">
          <SwitchRow
            icon="message-circle"
            label="Комментарии к постам"
            value={form.commentsAllowed}
            onChange={(commentsAllowed) => enter({ commentsAllowed })}
          />
        </Card>
        <Links channelId={channelId} />
        {isOwner && <Deletion onDelete={() => void editor.remove()} />}
      </Form>
    </PaneOrScreen>
  );
}

function Links({ channelId }: { channelId: number }) {
  const openEditor = useOpenEditor();
  return (
    <Card>
      <NavRow
        icon="users"
        label="Администрация"
        onPress={() => openEditor({ screen: 'channelRoles', channelId })}
      />
      <NavRow
        icon="download"
        label="Импорт из Telegram"
        onPress={() => openEditor({ screen: 'channelImport', channelId })}
        divided
      />
    </Card>
  );
}

/**
 * Rendered for the owner only; other administrators get the rest of the form without it.
 */
function Deletion({ onDelete }: { onDelete: () => void }) {
  const showSheet = useKeyboardSafeSheet();
  // The press only asks. onDelete is handed to the sheet's confirm button, so the request waits
  // for that second, deliberate press.
  const ask = () =>
    showSheet(
      'Удалить канал?',
      'Канал и его посты перестанут показываться. Действие необратимо.',
      confirmButtons('Удалить', onDelete),
    );
  return (
    <Card>
      <TileRow role="button" icon="trash-2" label="Удалить канал" color="danger" onPress={ask} />
    </Card>
  );
}
