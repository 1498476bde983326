/*
 * Lays out sample controls for a gallery page, one exported section per group. The samples get
 * fixed props and, where they need a press handler, mostly one that does nothing; only the tab
 * section calls useState. Samples in their onAccent look stand on an accent-coloured ground.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import {
  ActionTiles,
  Avatar,
  Badge,
  Divider,
  Expandable,
  Icon,
  IconButton,
  Ionicon,
  ProfileDescription,
  SegmentedTabs,
  SettingsPaneHeader,
  type ActionTileItem,
  type RichTextProps,
} from '../controls';
import { Text } from '../text';
import { useThemedStyles, type ThemeTokens } from '../theme';
import { Samples, Section } from './Section';

/**
 * Inline image data, so the sample with a photo needs no network.
 */
const PICTURE =
  'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAIAAAACCAIAAAD91JpzAAAAFklEQVR4nGN0KfzPwMDAxMDAwMDAAAAPagF8dB9zSAAAAABJRU5ErkJggg==';

const nothing = () => {};

/**
 * The names vary what initials have to be taken from: two words, one lowercase word, an emoji
 * joined from several code points, a flag. The broken data URI holds no decodable image, so it
 * shows the avatar after a failed load. The second row repeats one name, so that only the size
 * differs.
 */
export function AvatarSection() {
  const styles = useThemedStyles(createStyles);
  return (
    <Section title="Аватары">
      <Samples>
        <Avatar name="Анна Иванова" />
        <Avatar name="мария" />
        <Avatar name="👩‍🚀 Космос" />
        <Avatar name="🇷🇺 🐈 Кот" />
        <Avatar name="" />
        <Avatar name="Избранное" fallbackIcon="bookmark" />
        <Avatar uri={PICTURE} name="С фотографией" />
        <Avatar uri="data:image/png;base64,broken" name="Не загрузилась" />
      </Samples>
      <Samples>
        <Avatar name="Анна Иванова" size={24} />
        <Avatar name="Анна Иванова" size={36} />
        <Avatar name="Анна Иванова" size={64} />
        <Avatar name="Анна Иванова" size={96} />
      </Samples>
      <View style={styles.accentGround}>
        <Avatar name="Анна Иванова" onAccent size={64} />
        <Avatar fallbackIcon="users" onAccent size={64} />
      </View>
    </Section>
  );
}

/**
 * The counts include neighbours at the change of digits, 0 and 1, then 99 and 100, and a
 * four-digit one in the muted form. Each count is also its React key, so one list can't hold the
 * same number twice.
 */
export function ButtonSection() {
  const styles = useThemedStyles(createStyles);
  return (
    <Section title="Кнопки, значки, счётчики">
      <Samples>
        <IconButton name="search" accessibilityLabel="Поиск" onPress={nothing} />
        <IconButton name="edit" color="accent" accessibilityLabel="Написать" onPress={nothing} />
        <IconButton name="trash-2" color="danger" accessibilityLabel="Удалить" onPress={nothing} />
        <IconButton name="phone" disabled accessibilityLabel="Позвонить" onPress={nothing} />
        <Icon name="bell-off" size={16} color="textMuted" />
        <Ionicon name="checkmark-done" size={18} color="accent" />
        <Ionicon name="play" size={22} />
      </Samples>
      <Samples>
        {[0, 1, 12, 99, 100].map((count) => (
          <Badge key={count} count={count} />
        ))}
        {[3, 1500].map((count) => (
          <Badge key={count} count={count} muted />
        ))}
      </Samples>
      <View style={styles.card}>
        <Text>Во всю ширину</Text>
        <Divider />
        <Text>С отступом</Text>
        <Divider inset={62} />
      </View>
    </Section>
  );
}

/**
 * One tile per state: active, plain, disabled and danger. The active one has to stay first, since
 * TileSection cuts the list down to it for its single-tile row.
 */
const TILES: ActionTileItem[] = [
  { icon: 'message-circle', label: 'чат', active: true, onPress: nothing },
  { icon: 'phone', label: 'звонок', onPress: nothing },
  { icon: 'bell-off', label: 'звук', disabled: true, onPress: nothing },
  { icon: 'slash', label: 'заблокировать', danger: true, onPress: nothing },
];

export function TileSection() {
  const styles = useThemedStyles(createStyles);
  return (
    <Section title="Плитки действий" wide>
      <ActionTiles items={TILES} />
      <ActionTiles items={TILES.slice(0, 1)} />
      <View style={styles.accentBand}>
        <ActionTiles items={TILES} variant="onAccent" />
      </View>
    </Section>
  );
}

/**
 * Without "as const" the keys widen to string, so the plain string state in TabsSection fits both
 * selected and onSelect.
 */
const TABS = [
  { key: 'media', label: 'Медиа' },
  { key: 'files', label: 'Файлы' },
  { key: 'links', label: 'Ссылки', disabled: true },
  { key: 'voice', label: 'Голосовые' },
  { key: 'groups', label: 'Общие группы' },
];

/**
 * SegmentedTabs keeps no selection of its own, so the state here closes the loop: a press calls
 * setSelected, and the new key comes back as selected.
 */
export function TabsSection() {
  const [selected, setSelected] = useState('media');
  return (
    <Section title="Вкладки" wide>
      <SegmentedTabs
        tabs={TABS}
        selected={selected}
        onSelect={setSelected}
        accessibilityLabel="Разделы профиля"
      />
    </Section>
  );
}

const LONG_TEXT =
  'Клуб любителей долгих прогулок. Каждую субботу выбираем новый маршрут: парки, набережные, старые дворы и заброшенные железные дороги. Берём термос, хорошую обувь и никуда не спешим. Новичкам рады, детям и собакам тоже. Расписание и карта маршрутов всегда в закреплённом сообщении, вопросы можно задать в любое время, ответим обязательно. Встречаемся у выхода из метро, ждём десять минут и выходим.';

/**
 * A minimal RichText: it parses nothing and puts one coloured mention after the text. The link
 * colour comes after props.style in the list, or the ink colour in there would win.
 */
const PlainText = ({ text, ...props }: RichTextProps) => (
  <Text style={props.style}>
    {text} <Text style={[props.style, { color: props.linkColor }]}>@progulki</Text>
  </Text>
);

/**
 * Three cases: a long text, a short one and a block without text. The block is 140 high against a
 * collapsedHeight of 60, and having no lines it gets no lineHeight.
 */
export function DescriptionSection() {
  const styles = useThemedStyles(createStyles);
  return (
    <Section title="Описания">
      <View style={styles.card}>
        <ProfileDescription text={LONG_TEXT} RichText={PlainText} />
      </View>
      <View style={styles.card}>
        <ProfileDescription text="Короткое описание канала." RichText={PlainText} />
      </View>
      <View style={styles.card}>
        <Expandable collapsedHeight={60} moreLabel="показать" lessLabel="скрыть">
          <View style={styles.tall} />
        </Expandable>
      </View>
    </Section>
  );
}

/**
 * Two extremes of the layout without left: a bare title, and a long one held to a single line
 * between the back button and an action.
 */
export function PaneHeaderSection() {
  return (
    <Section title="Шапка панели" wide>
      <SettingsPaneHeader title="Оформление" />
      <SettingsPaneHeader
        title="Очень длинное название панели настроек, которому не хватает места"
        onBack={nothing}
        right={<IconButton name="check" color="accent" accessibilityLabel="Готово" />}
      />
    </Section>
  );
}

/**
 * The accent band pads only above and below, so the tiles in it keep the full width.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    card: {
      gap: space.md,
      padding: space.lg,
      borderRadius: radius.md,
      backgroundColor: color.surface,
    },
    accentGround: {
      flexDirection: 'row',
      gap: space.md,
      padding: space.lg,
      borderRadius: radius.md,
      backgroundColor: color.accent,
    },
    accentBand: { paddingVertical: space.lg, backgroundColor: color.accent },
    tall: { height: 140, borderRadius: radius.sm, backgroundColor: color.accentSoft },
  });
