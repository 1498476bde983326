import type { ComponentType } from 'react';
import type { StyleProp, TextStyle } from 'react-native';

import { useTheme } from '../theme';
import { Expandable } from './Expandable';

export const DESC_LINE_HEIGHT = 22;

export interface RichTextProps {
  text: string;
  style?: StyleProp<TextStyle>;
  linkColor?: string;
}

interface ProfileDescriptionProps {
  /** As the server sends it. */
  text: string;
  /** Draws the text with live links and mentions, which only the features above the kit know. */
  RichText: ComponentType<RichTextProps>;
}

export function ProfileDescription({ text, RichText }: ProfileDescriptionProps) {
  const { color, font } = useTheme();
  const style = {
    fontSize: font.size.preview,
    lineHeight: DESC_LINE_HEIGHT,
    color: color.ink,
  };
  return (
    <Expandable lineHeight={DESC_LINE_HEIGHT}>
      <RichText text={text} style={style} linkColor={color.accent} />
    </Expandable>
  );
}
