/*
 * Shows the text styles and the theme's colours, one section each. The text samples come from a
 * fixed list of variants plus single lines for weight, size, colour and cutting off. The swatches
 * are read from the theme itself, so a colour added there appears without a change here.
 */
import { StyleSheet, View } from 'react-native';

import { Text, type TextVariant } from '../text';
import { useThemedStyles, type ThemeColorName, type ThemeTokens } from '../theme';
import { Samples, Section } from './Section';

/**
 * Written out by hand, so a new variant shows up only once it is added; the type rejects names
 * that are not variants.
 */
const VARIANTS: TextVariant[] = ['h', 'title', 'body', 'preview', 'caption'];

export function TextSection() {
  return (
    <Section title="Текст">
      {VARIANTS.map((variant) => (
        <Text key={variant} variant={variant}>
          {variant}: Съешь ещё этих мягких булок 🥐
        </Text>
      ))}
      <Text muted>Приглушённый текст, вторая строка списка</Text>
      <Samples>
        <Text weight="regular">Обычный</Text>
        <Text weight="medium">Средний</Text>
        <Text weight="semibold">Полужирный</Text>
        <Text weight="bold">Жирный</Text>
      </Samples>
      <Text size={18} color="accentBlue">
        Размер 18, синий
      </Text>
      <Text numberOfLines={1}>
        Длинная строка обрывается многоточием, когда ей не хватает места до края экрана или колонки
      </Text>
    </Section>
  );
}

export function ColorSection() {
  const styles = useThemedStyles(createStyles);
  return (
    <Section title="Цвета">
      <View style={styles.swatches}>
        {(Object.keys(styles.fill) as ThemeColorName[]).map((name) => (
          <View key={name} style={styles.swatch}>
            <View style={[styles.disc, styles.fill[name]]} />
            <Text variant="caption" muted numberOfLines={1} style={styles.name}>
              {name}
            </Text>
          </View>
        ))}
      </View>
    </Section>
  );
}

/**
 * `fill` holds one background style per theme colour under the colour's own name, so its keys
 * double as the labels. `Object.fromEntries` loses the exact names, hence the cast in
 * `ColorSection`.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) => ({
  fill: Object.fromEntries(
    Object.entries(color).map(([name, value]) => [name, { backgroundColor: value }]),
  ),
  ...StyleSheet.create({
    swatches: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
    swatch: { width: 184, flexDirection: 'row', alignItems: 'center', gap: space.sm },
    disc: {
      width: 28,
      height: 28,
      borderRadius: radius.full,
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: color.textMuted,
    },
    name: { flex: 1 },
  }),
});
