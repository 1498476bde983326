/*
 * Collects a name and a handle, sends them with createBot and then swaps the form for the token
 * screen. The header button opens only when the handle hook agrees and the name isn't blank. A
 * failed attempt leaves the entries in place with an error below them, and the next change to
 * either field clears it. The token of a created bot is kept in this component's state, so it goes
 * when the view does.
 */
import { useRef, useState } from 'react';
import { StyleSheet } from 'react-native';

import { BOT_NAME_MAX } from '@/lib/fieldLimits';
import { PaneOrScreen } from '@/navigation/PaneOrScreen';
import { useLeave } from '@/navigation/useLeave';
import { handleNote } from '@/people/handles/handleNote';
import { useHandleAvailability } from '@/people/handles/useHandleAvailability';
import { useAppDispatch } from '@/store/hooks';
import { Card, Form, FormLine } from '@/ui/cards';
import { HeaderButton } from '@/ui/controls';
import { AS_TYPED } from '@/ui/controls/FormField';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';
import { useFocusOnOpen } from '@/ui/useFocusOnOpen';

import { BotTokenReveal } from './BotTokenReveal';
import { TokenGuard } from './TokenGuard';
import { botErrorText } from '../errorTexts';
import { createBot } from '../requests';

interface NewBotViewProps {
  embedded?: boolean;
  onBack?: () => void;
}

/** Where they say more than for other requests. */
const CREATION_ERROR = new Map([
  ['INTERNAL', 'Сервер временно недоступен, попробуйте ещё раз'],
  ['UNKNOWN', 'Не удалось создать бота'],
]);

const HANDLE_TEXTS = {
  free: 'Имя свободно',
  hint: 'По этому имени бота находят в поиске и зовут в чат через @имя — без него бота нельзя позвать в группе. Обязательно заканчивается на «_bot».',
};

/** Creates a bot, and shows its token once. */
export function NewBotView({ embedded, onBack }: NewBotViewProps) {
  const dispatch = useAppDispatch();
  const leave = useLeave({ embedded, onBack });
  const [name, setName] = useState('');
  const [error, setError] = useState<string | null>(null);
  const [isBusy, setBusy] = useState(false);
  const [token, setToken] = useState<string | null>(null);
  // The editor passes the saved handle as the second argument; a new bot has none yet.
  const handle = useHandleAvailability('bot', '');
  // A second press can come before the first one has redrawn the button.
  const isCreating = useRef(false);
  const nameField = useFocusOnOpen();

  const create = async () => {
    if (isCreating.current) return;
    isCreating.current = true;
    // Besides locking the fields, this raises the TokenGuard: the server may create the bot while
    // the user walks off, and its token would go unseen.
    setBusy(true);
    setError(null);
    // Spaces around the name are cut here and in the title, but they count towards the limit while
    // typing.
    const answer = await dispatch(createBot(name.trim(), handle.value));
    // The codes in CREATION_ERROR get their own words, and the others fall back on botErrorText.
    if (answer.ok) setToken(answer.token);
    else setError(CREATION_ERROR.get(answer.code) ?? botErrorText(answer.code));
    setBusy(false);
    isCreating.current = false;
  };

  // With isHeld and without onBack, the button "Готово" is the way out of the full screen; it
  // leads to leave once the guard is down.
  if (token) {
    return (
      <BotTokenReveal
        title={name.trim()}
        news="Бот создан"
        token={token}
        embedded={embedded}
        isHeld
        onDone={leave}
      />
    );
  }
  // A name of nothing but spaces doesn't count. create doesn't check this again, so the disabled
  // button is what holds back an unfinished form.
  const isReady = name.trim() !== '' && handle.canSave;
  return (
    <PaneOrScreen
      title="Новый бот"
      embedded={embedded}
      onBack={onBack}
      right={
        <HeaderButton
          label="Создать"
          disabled={!isReady}
          busy={isBusy}
          onPress={() => void create()}
        />
      }
    >
      <TokenGuard isNeeded={isBusy} />
      <Form>
        <Card note="Как бот будет подписан в чатах.">
          <FormLine
            ref={nameField}
            placeholder="Имя бота"
            maxLength={BOT_NAME_MAX}
            value={name}
            disabled={isBusy}
            onChangeText={(text) => {
              setName(text.slice(0, BOT_NAME_MAX));
              setError(null);
            }}
          />
        </Card>
        <Card {...handleNote(handle, HANDLE_TEXTS, botErrorText)}>
          <FormLine
            placeholder="Публичное имя, например my_bot"
            {...AS_TYPED}
            value={handle.value}
            disabled={isBusy}
            onChangeText={(text) => {
              handle.onChange(text);
              setError(null);
            }}
          />
        </Card>
        {error && (
          <Text role="alert" color="danger" style={styles.error}>
            {error}
          </Text>
        )}
      </Form>
    </PaneOrScreen>
  );
}

const { space } = theme;

const styles = StyleSheet.create({
  error: { marginHorizontal: space.lg },
});
