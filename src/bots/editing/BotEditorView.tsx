/*
 * Draws the settings of one bot and turns presses into calls on useBotEditor, which holds the
 * state and sends the requests. The view hands that one editor object to its parts, so they show
 * the same confirmed values, entries and busy flags. Renewing the token and deleting the bot first
 * pass through useQuestions, whose sheets call the editor when confirmed. Once the editor has a
 * new token, the token screen replaces the form until the user is done with it.
 */
import { StyleSheet, View } from 'react-native';

import { config } from '@/lib/config';
import { BOT_ABOUT_MAX, BOT_DESCRIPTION_MAX, BOT_NAME_MAX } from '@/lib/fieldLimits';
import { AvatarButton } from '@/media/avatar/AvatarButton';
import { PaneOrScreen } from '@/navigation/PaneOrScreen';
import { useLeave } from '@/navigation/useLeave';
import { handleNote } from '@/people/handles/handleNote';
import { Card, Form, FormLine, SwitchRow, TileRow } from '@/ui/cards';
import { Button } from '@/ui/controls/Button';
import { AS_TYPED } from '@/ui/controls/FormField';
import { useKeyboardSafeSheet } from '@/ui/sheet';
import { CANCEL, confirmButtons } from '@/ui/sheet/buttons';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

import type { BotEditorSeed } from '../botEditorRoute';
import { botErrorText } from '../errorTexts';
import { botTitle, canSaveName } from './botForm';
import { BotTokenReveal } from './BotTokenReveal';
import { TokenGuard } from './TokenGuard';
import { useBotEditor } from './useBotEditor';

interface BotEditorViewProps {
  botId: number;
  /**
   * Only the starting values: useBotEditor puts them into state, so a later seed changes nothing
   * while the view is mounted.
   */
  seed: BotEditorSeed;
  embedded?: boolean;
  onBack?: () => void;
}

const docsAddress = `${config.webBaseUrl.replace(/^\w+:\/\/|\/.*$/g, '')}/docs/bots`;

const HANDLE_TEXTS = {
  free: 'Свободно',
  checking: 'Проверяем…',
  hint: 'Публичное имя бота: по нему бота находят в поиске и упоминают в чатах через @имя. Обязательно заканчивается на «_bot».',
};

/**
 * An empty handle gets a text of its own, since the first one would show commands and mentions
 * that end in a bare @.
 */
const privacyNote = (handle: string) =>
  handle
    ? `Бот получает только обращения к нему: команды /команда@${handle}, ответы на его сообщения и упоминания @${handle}. Выключите, чтобы он видел все сообщения группы.`
    : 'Пока у бота нет имени, в группе до него дойдут только ответы на его сообщения — обращаться к нему не по чему. Задайте имя выше или выключите режим, чтобы бот видел все сообщения группы.';

/** The settings of one of the user's own bots. Each is saved by itself. */
export function BotEditorView({ botId, seed, embedded, onBack }: BotEditorViewProps) {
  const leave = useLeave({ embedded, onBack });
  // The editor itself calls leave, after the bot has been deleted and while the screen has focus.
  const editor = useBotEditor(botId, seed, leave);
  const ask = useQuestions({ editor });
  const { saved, token, isBusy } = editor;
  const title = botTitle(saved);

  // Stands after the hooks, which must run in the same order on every render. The editor's state
  // lives on in this component while the token shows, so unsaved entries are still there when
  // forgetToken brings the form back.
  if (token) {
    return (
      <BotTokenReveal
        title={title}
        news="Новый токен"
        token={token}
        embedded={embedded}
        onBack={onBack}
        onDone={editor.forgetToken}
      />
    );
  }
  return (
    <PaneOrScreen title={title} embedded={embedded} onBack={onBack}>
      <TokenGuard isNeeded={editor.isTokenDue} />
      <Form>
        <View style={styles.identity}>
          <AvatarButton
            uri={saved.avatar}
            fallbackIcon="cpu"
            label={saved.avatar ? 'Изменить фотографию' : 'Добавить фотографию'}
            onPress={ask.aboutPhoto}
            busy={editor.isPhotoBusy}
            disabled={isBusy}
          />
          <Text role="heading" variant="h" weight="semibold" numberOfLines={1} style={styles.title}>
            {title}
          </Text>
          <Text muted numberOfLines={1}>
            {saved.handle ? `@${saved.handle} · #${botId}` : `Бот · #${botId}`}
          </Text>
        </View>
        <Names editor={editor} />
        <Descriptions editor={editor} />
        <Access editor={editor} ask={ask} />
      </Form>
    </PaneOrScreen>
  );
}

interface PartProps {
  editor: ReturnType<typeof useBotEditor>;
}

/** By which people know the bot, and find it. */
function Names({ editor }: PartProps) {
  // Each line gets onSave only while its value can be saved. With "Эхо" saved, typing " Эхо "
  // offers nothing, because canSaveName trims before it compares; the handle is judged by its own
  // availability hook.
  const { saved, form, handle, isBusy, enter } = editor;
  return (
    <>
      <Card
        title="Имя"
        note={`Так бота видно в диалоге, списке чатов и в группах. До ${BOT_NAME_MAX} символов.`}
      >
        <FormLine
          placeholder="Название бота"
          maxLength={BOT_NAME_MAX}
          value={form.name}
          onChangeText={(name) => enter({ name })}
          disabled={isBusy}
          onSave={canSaveName(form.name, saved) ? editor.saveName : undefined}
        />
      </Card>
      <Card title="Имя пользователя" {...handleNote(handle, HANDLE_TEXTS, botErrorText)}>
        <FormLine
          prefix="@"
          placeholder="имя_bot"
          {...AS_TYPED}
          value={handle.value}
          onChangeText={handle.onChange}
          disabled={isBusy}
          onSave={handle.canSave ? editor.saveHandle : undefined}
        />
      </Card>
    </>
  );
}

/** What it tells about itself. */
function Descriptions({ editor }: PartProps) {
  // Both lines are saved together by one button, which is there only while texts isn't null:
  // something has been changed and neither text is over its limit.
  const { form, texts, isBusy, enter } = editor;
  return (
    <>
      <Card title="О боте" note={`Короткая строка под именем бота. До ${BOT_ABOUT_MAX} символов.`}>
        <FormLine
          placeholder="Коротко: что это за бот"
          maxLength={BOT_ABOUT_MAX}
          value={form.about}
          onChangeText={(about) => enter({ about })}
          disabled={isBusy}
        />
      </Card>
      <View style={styles.group}>
        <Card
          title="Описание"
          note={`Показывается в пустом диалоге с ботом. До ${BOT_DESCRIPTION_MAX} символов.`}
        >
          <FormLine
            placeholder="Что умеет бот и как им пользоваться"
            multiline
            maxLength={BOT_DESCRIPTION_MAX}
            value={form.description}
            onChangeText={(description) => enter({ description })}
            disabled={isBusy}
          />
        </Card>
        {texts && (
          <Button label="Сохранить" disabled={isBusy} onPress={() => void editor.saveTexts()} />
        )}
      </View>
    </>
  );
}

/** What the bot hears, who speaks for it, and its end. */
function Access({ editor, ask }: PartProps & { ask: ReturnType<typeof useQuestions> }) {
  // The note uses the saved handle, not the one being typed, because that is the one the server
  // has confirmed. The switch shows the wish at once and isn't disabled by its own request, so it
  // can be pressed again before the answer.
  const { saved, isBusy } = editor;
  return (
    <>
      <Card title="В группах" note={privacyNote(saved.handle)}>
        <SwitchRow
          icon="eye-off"
          label="Режим приватности"
          value={editor.privacy}
          disabled={isBusy}
          onChange={(privacy) => void editor.setPrivacy(privacy)}
        />
      </Card>
      <Card title="Токен" note={`Токен нужен для Bot API. Инструкция и примеры — ${docsAddress}.`}>
        <TileRow
          role="button"
          icon="refresh-cw"
          label="Перевыпустить токен"
          disabled={isBusy}
          onPress={ask.aboutToken}
        />
      </Card>
      <Card>
        <TileRow
          role="button"
          icon="trash-2"
          label="Удалить бота"
          color="danger"
          disabled={isBusy}
          onPress={ask.aboutRemoval}
        />
      </Card>
    </>
  );
}

/** What can't be taken back is asked about first. */
const useQuestions = ({ editor }: PartProps) => {
  // This call makes useQuestions a hook, so BotEditorView must call it ahead of its early return
  // for the token.
  const showSheet = useKeyboardSafeSheet();
  // act runs only from the confirming button. The editor reports failures itself, which is why the
  // promise can be dropped here.
  const confirm = (title: string, message: string, action: string, act: () => Promise<void>) =>
    showSheet(
      title,
      message,
      confirmButtons(action, () => void act()),
    );
  const { saved, choosePhoto, removePhoto, renewToken, remove } = editor;
  return {
    aboutPhoto() {
      // Without a photo there is nothing to remove, so the picker opens straight away. Removing a
      // photo leaves an empty string in saved, which counts as none here.
      if (!saved.avatar) return void choosePhoto();
      showSheet(undefined, undefined, [
        { text: 'Изменить фотографию', onPress: () => void choosePhoto() },
        { text: 'Удалить фотографию', style: 'destructive', onPress: () => void removePhoto() },
        CANCEL,
      ]);
    },
    aboutToken: () =>
      confirm(
        'Перевыпустить токен?',
        'Текущий токен перестанет работать сразу. Обновите его везде, где используете бота.',
        'Перевыпустить',
        renewToken,
      ),
    aboutRemoval: () =>
      confirm(
        'Удалить бота?',
        `«${botTitle(saved)}» будет удалён навсегда, его токен перестанет работать.`,
        'Удалить',
        remove,
      ),
  };
};

const { space } = theme;

const styles = StyleSheet.create({
  identity: { alignItems: 'center', gap: space.xs },
  title: { marginTop: space.md },
  group: { gap: space.md },
});
