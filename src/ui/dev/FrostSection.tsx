/*
 * Shows frosted surfaces over a still chat. The bubbles lie in a BlurBackdrop; the bands, the pill
 * and the floating button come after it within the same BlurScene and are placed over it
 * absolutely. The stage has a fixed height, which the bands need to hold on to, and clips what
 * runs over.
 */
import { StyleSheet, View } from 'react-native';

import { BlurBackdrop, BlurScene } from '@/platform/blur';

import { BAND_BLUR, FrostedButton, FrostedSurface } from '../controls';
import { Text } from '../text';
import { useThemedStyles, type ThemeTokens } from '../theme';
import { Section } from './Section';

/**
 * Each text is also its bubble's React key, so the texts must differ. Position decides the side:
 * odd indexes, counted from 0, get the "mine" look.
 */
const MESSAGES = [
  'Ты уже выехал?',
  'Да, буду через двадцать минут, забегу по дороге за хлебом',
  'Отлично! Купи ещё сыр и что-нибудь к чаю 🥐',
  'Хорошо',
  'И не забудь ключи, меня не будет дома до восьми вечера',
  'Взял. Кот накормлен?',
  'Накормлен и спит на твоём свитере 🐈',
];

/**
 * Both branches of FrostedSurface appear here. The header's two buttons are inside a surface, so
 * they draw the sheen and no second blur; the chevron-down button lies in a plain View and blurs
 * for itself. The header fades at its bottom edge and the footer at its top, each towards the
 * messages. The footer has no children, so its height has to come from style.
 */
export function FrostSection() {
  const styles = useThemedStyles(createStyles);
  return (
    <Section title="Матовые поверхности" wide>
      <View style={styles.stage}>
        <BlurScene>
          <BlurBackdrop style={styles.messages}>
            {MESSAGES.map((message, index) => (
              <View key={message} style={[styles.bubble, index % 2 === 1 && styles.mine]}>
                <Text color={index % 2 === 1 ? 'onBubbleMine' : 'ink'}>{message}</Text>
              </View>
            ))}
          </BlurBackdrop>
          <FrostedSurface
            intensity={BAND_BLUR}
            fade="bottom"
            style={styles.header}
            contentStyle={styles.bar}
          >
            <FrostedButton name="chevron-left" accessibilityLabel="Назад" />
            <Text variant="title" style={styles.title}>
              Анна
            </Text>
            <FrostedButton name="phone" accessibilityLabel="Позвонить" />
          </FrostedSurface>
          <FrostedSurface intensity={BAND_BLUR} fade="top" style={styles.footer} />
          <View style={styles.floating}>
            <FrostedSurface style={styles.pill} contentStyle={styles.pillContent}>
              <Text>Матовая плашка</Text>
            </FrostedSurface>
            <FrostedButton name="chevron-down" accessibilityLabel="К последнему" />
          </View>
        </BlurScene>
      </View>
    </Section>
  );
}

/**
 * A bottom of 76 keeps the floating row 12 above the footer's 64, so the two numbers change
 * together.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    stage: {
      height: 420,
      overflow: 'hidden',
      backgroundColor: color.chatBg,
    },
    messages: { flex: 1, gap: space.sm, padding: space.md, paddingTop: space.xl },
    bubble: {
      maxWidth: '80%',
      alignSelf: 'flex-start',
      padding: space.md,
      borderRadius: radius.pill,
      backgroundColor: color.surface,
    },
    mine: { alignSelf: 'flex-end', backgroundColor: color.bubbleMine },
    header: { position: 'absolute', top: 0, left: 0, right: 0 },
    bar: { flexDirection: 'row', alignItems: 'center', gap: space.sm, padding: space.sm },
    title: { flex: 1, textAlign: 'center' },
    footer: { position: 'absolute', bottom: 0, left: 0, right: 0, height: 64 },
    floating: {
      position: 'absolute',
      bottom: 76,
      left: space.lg,
      right: space.lg,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
    },
    pill: { borderRadius: radius.pill },
    pillContent: { minHeight: 40, justifyContent: 'center', paddingHorizontal: space.lg },
  });
