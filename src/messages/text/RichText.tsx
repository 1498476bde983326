/*
 * Draws the blocks of a formatted message as nested texts. Each block goes through cutLongText,
 * whose pieces become separate texts, and each run of a piece becomes a bare string, a styled text
 * or a pressable one. The ids of opened spoilers are kept in state, while presses on links,
 * handles and mentions go to useOpenTarget, which opens a URL or pushes a route. The tail follows
 * the last letter if the last block is a paragraph, and otherwise stands in a text of its own
 * below the box.
 */
import { router } from 'expo-router';
import { useRef, useState } from 'react';
import {
  StyleSheet,
  Text as PlatformText,
  View,
  type StyleProp,
  type TextStyle,
} from 'react-native';

import { markPlace } from '@/navigation/place';
import { handleTargetRoute } from '@/people/handles/handleTargetRoute';
import { resolveHandle } from '@/people/handles/requests';
import { useAppDispatch } from '@/store/hooks';
import { Text } from '@/ui/text';
import { useTheme, useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { cutLongText } from './cutLongText';
import { openUrl } from './openUrl';
import { PressableRun } from './PressableRun';
import type { RunTarget, TextBlock, TextRun } from './textRuns';

interface RichTextProps {
  blocks: TextBlock[];
  style?: StyleProp<TextStyle>;
  linkColor?: string;
  onLongPress?: (link?: string) => void;
  tail: string;
}

/** A text with formatting, links or mentions. A spoiler stays open for as long as the view lives. */
export function RichText({ blocks, style, linkColor, onLongPress, tail }: RichTextProps) {
  const { color } = useTheme();
  const styles = useThemedStyles(createStyles);
  const open = useOpenTarget();
  const [revealed, setRevealed] = useState<readonly number[]>([]);
  const accent = linkColor ?? color.link;
  // Stays undefined without a handler, so that PressableRun starts no timer; otherwise it binds
  // the address of the run, or none.
  const longPressOn = (link?: string) => onLongPress && (() => onLongPress(link));

  const draw = (run: TextRun, key: number) => {
    const { text, target, spoilerId } = run;
    // Checked before the target, so the press that reveals a hidden link doesn't open it too. The
    // spoiler's id is remembered rather than the run's key: one press opens all the runs into
    // which other formatting has cut that spoiler.
    if (spoilerId !== undefined && !revealed.includes(spoilerId)) {
      const reveal = () => setRevealed((shown) => [...shown, spoilerId]);
      return (
        <PressableRun
          key={key}
          aria-label="Скрытый текст"
          onPress={reveal}
          onLongPress={longPressOn()}
          style={styles.hidden}
        >
          {text}
        </PressableRun>
      );
    }
    const isLink = target && 'url' in target;
    const isUnderlined = isLink || run.styles.includes('underline');
    // Later styles win, and textDecorationLine is replaced rather than added to: without bothLines
    // at the end, a struck link would show only its underline.
    const look = [
      run.styles.map((name) => styles[name]),
      isLink && styles.underline,
      isUnderlined && run.styles.includes('strikethrough') && styles.bothLines,
    ];
    if (target) {
      return (
        <PressableRun
          key={key}
          onPress={() => open(target)}
          onLongPress={longPressOn(isLink ? target.url : undefined)}
          style={[look, !isLink && styles.bold, { color: accent }]}
        >
          {text}
        </PressableRun>
      );
    }
    // A bare string takes its look from the text around it and needs no key.
    if (!run.styles.length) return text;
    return (
      <PlatformText key={key} style={look}>
        {text}
      </PlatformText>
    );
  };

  const last = blocks.at(-1);
  const drawBlock = (block: TextBlock) =>
    cutLongText(block.runs).map((runs, i, { length }) => (
      <Text key={i} style={[style, block.kind === 'pre' && styles.mono]}>
        {runs.map(draw)}
        {block === last && block.kind === 'paragraph' && i === length - 1 && tail}
      </Text>
    ));

  // A lone paragraph gets no column around it, and a View only when it was cut into several texts.
  if (blocks.length === 1 && blocks[0].kind === 'paragraph') {
    const texts = drawBlock(blocks[0]);
    return texts.length > 1 ? <View>{texts}</View> : texts;
  }
  return (
    <View style={styles.column}>
      {blocks.map((block, i) => (
        <View
          key={i}
          style={[
            block.kind === 'pre' && styles.pre,
            block.kind === 'blockquote' && [styles.quote, { borderLeftColor: accent }],
          ]}
        >
          {drawBlock(block)}
        </View>
      ))}
      {tail !== '' && last?.kind !== 'paragraph' && (
        <Text style={[style, styles.belowBox]}>{tail}</Text>
      )}
    </View>
  );
}

const useOpenTarget = () => {
  const dispatch = useAppDispatch();
  // A ref blocks a second tap at once, without waiting for a redraw, so two quick taps on a handle
  // don't push its screen twice.
  const isResolving = useRef(false);

  const openHandle = async (handle: string) => {
    if (isResolving.current) return;
    isResolving.current = true;
    // Taken before the request, so that an answer which comes after the user has moved on opens
    // nothing.
    const isStillHere = markPlace();
    const found = await dispatch(resolveHandle(handle));
    isResolving.current = false;
    const route = found && handleTargetRoute(found, handle);
    if (route && isStillHere()) router.push(route);
  };

  // A mention already carries the user's id, so unlike a handle it needs no request before its
  // route is pushed.
  return (target: RunTarget) => {
    if ('url' in target) void openUrl(target.url);
    else if ('handle' in target) void openHandle(target.handle);
    else router.push(handleTargetRoute({ kind: 'user', id: target.userId })!);
  };
};

const mono = { fontFamily: 'monospace' };

/**
 * The run styles are looked up here by name, so the keys have to match them. The empty spoiler
 * entry is for a revealed one, which looks like the text around it.
 */
const createStyles = ({ color, font, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    column: { gap: space.xs },
    pre: {
      paddingHorizontal: space.sm,
      paddingVertical: space.xs,
      borderRadius: radius.sm,
      backgroundColor: color.overlay,
    },
    // What the host draws there is lower than a line of text.
    belowBox: { marginTop: -space.sm },
    quote: { borderLeftWidth: 3, paddingLeft: space.sm },

    bold: { fontWeight: font.weight.semibold },
    italic: { fontStyle: 'italic' },
    underline: { textDecorationLine: 'underline' },
    strikethrough: { textDecorationLine: 'line-through' },
    bothLines: { textDecorationLine: 'underline line-through' },
    code: { ...mono, backgroundColor: color.overlay },
    spoiler: {},
    mono,
    hidden: { color: 'transparent', backgroundColor: color.textMuted, borderRadius: 3 },
  });
