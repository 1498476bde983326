import { useEffect, useEffectEvent, useState, type ReactNode } from 'react';
import { StyleSheet, type ViewStyle } from 'react-native';

import { makeOffset, settleRow } from '@/platform/lists/rowOffset';
import { useRowTouch, type RowOffset } from '@/platform/lists/rowTouch';
import { SlidingView } from '@/platform/lists/SlidingView';
import { PlainView } from '@/platform/PlainView';
import { Pressable } from '@/platform/Pressable';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { RowActionsPanel, rowActionsWidth, type ChatActions } from './RowActionsPanel';

/** With it the list closes an open row. */
export interface RowActionsHandle {
  close: () => void;
}

interface ChatRowActionsProps extends ChatActions {
  /** The row has begun to move. */
  onWillOpen: (handle: RowActionsHandle) => void;
  onDidClose: () => void;
  children: ReactNode;
}

/**
 * Uncovers buttons when it is dragged to the left. The list has a thousand rows, so one that nobody has
 * touched is no more than two views; it must lie in a `SwipeArea`.
 */
export function ChatRowActions({
  onWillOpen,
  onDidClose,
  children,
  ...actions
}: ChatRowActionsProps) {
  const styles = useThemedStyles(createStyles);
  const touch = useRowTouch();
  const [offset, setOffset] = useState<RowOffset | null>(null);
  const [moved, setMoved] = useState(false);
  const width = rowActionsWidth(!!actions.onDelete);

  // Phones tell of touches, browsers of pointers.
  const onTouch = () => {
    const own = offset ?? makeOffset();
    setOffset(own);
    touch({ offset: own, width, setMoved });
  };
  const close = () => offset && settleRow({ offset, width, setMoved }, 0);

  const willOpen = useEffectEvent(() => onWillOpen({ close }));
  const didClose = useEffectEvent(() => onDidClose());
  useEffect(() => {
    if (!moved) return;
    willOpen();
    return () => didClose();
  }, [moved]);

  return (
    <PlainView style={styles.row} onTouchStart={onTouch} onPointerDown={onTouch}>
      {moved && offset && <RowActionsPanel {...actions} offset={offset} close={close} />}
      <SlidingView offset={offset} style={styles.content}>
        {children}
        {moved && (
          <Pressable aria-hidden tabIndex={-1} style={StyleSheet.absoluteFill} onPress={close} />
        )}
      </SlidingView>
    </PlainView>
  );
}

const createStyles = ({ color }: ThemeTokens) =>
  StyleSheet.create({
    // Browsers take a sideways drag for themselves otherwise.
    row: { overflow: 'hidden', touchAction: 'pan-y' } as ViewStyle,
    content: { backgroundColor: color.surface },
  });
