import { useState, type ReactNode } from 'react';
import { ScrollView, StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import type { SharedValue } from 'react-native-reanimated';

import { useWindowSize } from '@/platform/windowSize';

import { Text } from '../text';
import { useThemedStyles, type ThemeTokens } from '../theme';
import type { ChoiceHost } from './host';
import { SheetButton } from './SheetButton';
import type { ActionSheetButton, SheetRequest } from './types';

/** A menu has icons or comes with reactions. It offers no cancel button: one taps beside it. */
const isMenu = ({ buttons, reactions }: SheetRequest) =>
  !!reactions || buttons.some(({ icon, style }) => icon && style !== 'cancel');

const isCancel = ({ style }: ActionSheetButton) => style === 'cancel';

/** Without a body there is only the reaction bar. */
export const hasBody = (request: SheetRequest) =>
  !!request.title ||
  !!request.message ||
  request.buttons.some((button) => !isCancel(button)) ||
  !isMenu(request);

interface SheetBodyProps {
  request: SheetRequest;
  host: ChoiceHost;
  /** In an anchored menu, which scrolls as a whole. */
  inMenu?: boolean;
  /** How far the text and the buttons have been scrolled. */
  textScroll?: SharedValue<number>;
  listScroll?: SharedValue<number>;
}

export function SheetBody({ request, host, inMenu, textScroll, listScroll }: SheetBodyProps) {
  const styles = useThemedStyles(createStyles);
  const window = useWindowSize();
  const { title, message, buttons } = request;
  const actions = buttons.filter((button) => !isCancel(button));
  const cancels = isMenu(request) ? [] : buttons.filter(isCancel);
  const draw = (button: ActionSheetButton, i: number) => (
    <SheetButton key={i} button={button} onPress={() => host.choose(button.onPress)} />
  );

  const text = !!(title || message) && (
    <View style={styles.text}>
      {!!title && (
        <Text variant="title" role="heading" style={styles.centred}>
          {title}
        </Text>
      )}
      {!!message && (
        <Text variant="preview" muted style={styles.centred}>
          {message}
        </Text>
      )}
    </View>
  );
  const list = actions.length > 0 && <View style={styles.list}>{actions.map(draw)}</View>;
  const cancelList = cancels.length > 0 && (
    <View style={[styles.list, !actions.length && styles.listAlone]}>{cancels.map(draw)}</View>
  );

  if (inMenu) {
    return (
      <>
        {text}
        {list}
        {cancelList}
      </>
    );
  }
  return (
    <>
      {text && (
        <Scroll offset={textScroll} style={styles.textScroll}>
          {text}
        </Scroll>
      )}
      {list && (
        <Scroll offset={listScroll} style={{ maxHeight: Math.round(window.height * 0.6) }}>
          {list}
        </Scroll>
      )}
      {cancelList}
    </>
  );
}

interface ScrollProps {
  offset?: SharedValue<number>;
  style: StyleProp<ViewStyle>;
  children: ReactNode;
}

/**
 * A line marks the edge where content is cut off, so that one sees that there is more. What can't
 * scroll any further up leaves a finger that moves down to the sheet.
 */
function Scroll({ offset, style, children }: ScrollProps) {
  const styles = useThemedStyles(createStyles);
  const [height, setHeight] = useState(0);
  const [contentHeight, setContentHeight] = useState(0);
  const [isAtTop, setAtTop] = useState(true);
  const isCutOff = contentHeight > height + 1;
  return (
    <ScrollView
      scrollEnabled={isCutOff}
      bounces={false}
      overScrollMode="never"
      scrollEventThrottle={16}
      onScroll={({ nativeEvent }) => {
        const { y } = nativeEvent.contentOffset;
        offset?.set(y);
        setAtTop(y <= 0);
      }}
      onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
      onContentSizeChange={(_, newHeight) => setContentHeight(newHeight)}
      style={[styles.scroll, style, isCutOff && [styles.cutOff, isAtTop && ONLY_DOWN]]}
    >
      {children}
    </ScrollView>
  );
}

/** Browsers take every touch on a scroll view for themselves otherwise. */
const ONLY_DOWN = { touchAction: 'pan-down' } as ViewStyle;

const createStyles = ({ color, space }: ThemeTokens) =>
  StyleSheet.create({
    text: {
      gap: space.xs,
      paddingTop: space.xs,
      paddingHorizontal: space.xl,
      paddingBottom: space.md,
    },
    scroll: { flexGrow: 0, flexShrink: 0 },
    cutOff: { borderBottomWidth: StyleSheet.hairlineWidth, borderBottomColor: color.border },
    // A long text gives way, so that the buttons stay in sight.
    textScroll: { flexShrink: 1 },
    centred: { textAlign: 'center' },
    list: { paddingHorizontal: space.sm, paddingBottom: space.sm },
    listAlone: { paddingTop: space.sm },
  });
