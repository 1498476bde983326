/** How the host of a text wants its links, mentions and spoilers to answer a finger. */
export interface SpanPressContext {
  selecting: boolean;
  onSelect: () => void;
  /** Gets the address when a link was pressed. */
  onLongPress: (link?: string) => void;
}

export interface SpanPress {
  onPress: () => void;
  onLongPress?: () => void;
}

export const spanPress = (
  context: SpanPressContext | undefined,
  action: () => void,
  link?: string,
): SpanPress =>
  context
    ? {
        onPress: () => (context.selecting ? context.onSelect() : action()),
        onLongPress: () => context.onLongPress(link),
      }
    : { onPress: action };
