/*
 * Offers a press target for each kind of action sheet, from a plain message to menus and
 * reactions. All of them go through `show`, which hands the sheet its content and two ways to
 * report back: a pressed button sets `chosen`, and the closing callback adds the sheet's name to
 * `dismissed`. The caption at the end prints both, and whether a sheet is open. The two bubbles
 * measure themselves first and pass their place along as the anchor.
 */
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { measureView } from '@/platform/measureView';
import { Pressable } from '@/platform/Pressable';

import {
  useActionSheet,
  useActionSheetOpen,
  type ActionSheetButton,
  type SheetAnchor,
  type SheetReactions,
} from '../sheet';
import { CANCEL } from '../sheet/buttons';
import { Text } from '../text';
import { useThemedStyles, type ThemeTokens } from '../theme';
import { Samples, Section } from './Section';

const LONG_TEXT = Array.from(
  { length: 60 },
  (_, i) => `${i + 1}. Текст, который длиннее экрана, прокручивается, а кнопки остаются на виду.`,
).join('\n');

/**
 * `active` in `reactions` refers to these by `key`, so a key changed here has to change there too.
 */
const REACTIONS = [
  { key: 'like', emoji: '👍', label: 'Нравится' },
  { key: 'love', emoji: '❤️', label: 'Обожаю' },
  { key: 'laugh', emoji: '😂', label: 'Смешно' },
  { key: 'wow', emoji: '😮', label: 'Ого' },
  { key: 'sad', emoji: '😢', label: 'Грустно' },
  { key: 'fire', emoji: '🔥', label: 'Огонь' },
  { key: 'clap', emoji: '👏', label: 'Браво' },
];

/** The action sheet in all its shapes, and a line that tells what came of them. */
export function SheetSection() {
  const styles = useThemedStyles(createStyles);
  const showSheet = useActionSheet();
  const open = useActionSheetOpen();
  // The text of the last pressed button, unless that button has an `onPress` of its own, or
  // whatever `onReact` passes. `show` copies each button to add the handler, so the shared
  // `CANCEL` object isn't written to.
  const [chosen, setChosen] = useState('—');
  // Grows with each closed sheet. The callback is made when a sheet is shown and may run some
  // renders later, so it adds to the names held by then and not to those it was made with.
  const [dismissed, setDismissed] = useState<string[]>([]);

  /** Shows a sheet whose end is noted under the given name. */
  const show = (
    name: string,
    title?: string,
    message?: string,
    buttons: ActionSheetButton[] = [],
    anchor?: SheetAnchor,
    reactions?: SheetReactions,
  ) =>
    showSheet(
      title,
      message,
      buttons.map((button) => ({
        ...button,
        onPress: button.onPress ?? (() => setChosen(button.text)),
      })),
      anchor,
      reactions,
      () => setDismissed((names) => [...names, name]),
    );

  // Has no anchor in the plain sample; from a bubble's menu it gets the anchor of that menu, so
  // the question belongs to the same bubble.
  const confirm = (anchor?: SheetAnchor) =>
    show(
      'подтверждение',
      'Удалить сообщение?',
      'Его не увидит никто из участников.',
      [{ text: 'Удалить', style: 'destructive' }, CANCEL],
      anchor,
    );

  // Built for each opening, because the delete button carries the anchor on to `confirm`. That
  // button has its own `onPress`, so pressing it leaves `chosen` alone until the question is
  // answered; the four above it fall back to the handler from `show`.
  const menu = (anchor?: SheetAnchor): ActionSheetButton[] => [
    { text: 'Ответить', icon: 'corner-up-left' },
    { text: 'Скопировать', icon: 'copy' },
    { text: 'Переслать', icon: 'corner-up-right' },
    { text: 'Закрепить', icon: 'bookmark' },
    { text: 'Удалить', icon: 'trash-2', style: 'destructive', onPress: () => confirm(anchor) },
    CANCEL,
  ];

  // Three of the seven are active and the limit counts as reached from the start, so this state
  // shows without a press.
  const reactions: SheetReactions = {
    items: REACTIONS,
    active: ['like', 'fire', 'clap'],
    limitReached: true,
    onReact: setChosen,
  };

  // The name is both label and React key, so no two may be alike. The actions take no parameters:
  // `confirm` passed directly would take the press event for its anchor.
  const samples: [string, () => void][] = [
    ['Сообщение', () => show('сообщение', 'Ссылка скопирована')],
    ['Вопрос', () => confirm()],
    [
      'Выбор',
      () =>
        show('выбор', 'Удалить чат', undefined, [
          { text: 'Удалить у себя', style: 'destructive' },
          { text: 'Удалить у меня и у Александры Константинопольской', style: 'destructive' },
          CANCEL,
        ]),
    ],
    [
      'Карточки',
      () =>
        show('карточки', 'Роль участника', 'Что сможет делать Анна Иванова?', [
          { text: 'Администратор', description: 'Меняет канал и назначает редакторов' },
          { text: 'Редактор', description: 'Публикует и удаляет записи' },
          { text: 'Убрать из команды', description: 'Останется подписчиком', style: 'destructive' },
          CANCEL,
        ]),
    ],
    ['Меню', () => show('меню', undefined, undefined, menu())],
    [
      'Длинный текст',
      () =>
        show('длинный текст', 'Правила', LONG_TEXT, [
          { text: 'Принять' },
          { text: 'Позже', style: 'cancel' },
        ]),
    ],
    [
      'Длинный список',
      () =>
        show('длинный список', 'Команды', undefined, [
          ...Array.from({ length: 30 }, (_, i) => ({ text: `Команда ${i + 1}` })),
          CANCEL,
        ]),
    ],
    ['Только реакции', () => show('реакции', undefined, undefined, [CANCEL], undefined, reactions)],
  ];

  return (
    <Section title="Окно действий">
      <View testID="sheet-samples" style={styles.samples}>
        <Samples>
          {samples.map(([name, onPress]) => (
            <Pressable key={name} role="button" onPress={onPress} style={styles.sample}>
              <Text variant="preview" color="accent">
                {name}
              </Text>
            </Pressable>
          ))}
        </Samples>
        <Bubble
          text="Меню у сообщения"
          onPress={(anchor) =>
            show('меню сообщения', undefined, undefined, menu(anchor), anchor, reactions)
          }
        />
        <Bubble
          mine
          text="И у своего"
          onPress={(anchor) => show('меню своего', undefined, undefined, menu(anchor), anchor)}
        />
        <Text variant="caption" muted>
          {`Выбрано: ${chosen}. Закрыто: ${dismissed.join(', ') || '—'}. Открыто: ${open ? 'да' : 'нет'}.`}
        </Text>
      </View>
    </Section>
  );
}

interface BubbleProps {
  text: string;
  mine?: boolean;
  onPress: (anchor: SheetAnchor) => void;
}

/**
 * `mine` decides three things together: the side the bubble lies on, its colours, and `outgoing`
 * in the anchor. The default of false keeps `outgoing` a boolean.
 */
function Bubble({ text, mine = false, onPress }: BubbleProps) {
  const styles = useThemedStyles(createStyles);
  const bubble = useRef<View>(null);
  // Measured at each press, since scrolling or a new layout would make an earlier place wrong.
  const measure = () =>
    measureView(bubble.current, (place) => onPress({ ...place, outgoing: mine }));
  return (
    <Pressable
      ref={bubble}
      role="button"
      onPress={measure}
      style={[styles.bubble, mine && styles.mine]}
    >
      <Text color={mine ? 'onBubbleMine' : 'ink'}>{text}</Text>
    </Pressable>
  );
}

/**
 * `mine` follows `bubble` in the style list, so its `alignSelf` and background win.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    samples: { gap: space.md },
    sample: {
      paddingHorizontal: space.md,
      paddingVertical: space.sm,
      borderRadius: radius.full,
      backgroundColor: color.accentSoft,
    },
    bubble: {
      alignSelf: 'flex-start',
      paddingHorizontal: space.md,
      paddingVertical: space.sm,
      borderRadius: radius.pill,
      backgroundColor: color.surface,
    },
    mine: { alignSelf: 'flex-end', backgroundColor: color.bubbleMine },
  });
