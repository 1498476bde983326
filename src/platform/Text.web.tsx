import { use } from 'react';
import { StyleSheet, Text as BrowserText, type TextProps } from 'react-native';
// @ts-expect-error The package has no types.
import TextAncestorContext from 'react-native-web/dist/exports/Text/TextAncestorContext';

import { domStyle } from './domStyle';

const PLAIN = new Set([
  'role',
  'aria-hidden',
  'aria-label',
  'children',
  'style',
  'selectable',
  'numberOfLines',
  'allowFontScaling',
  'maxFontSizeMultiplier',
]);

/** Only words and their look, as most texts are. */
const isPlain = (props: TextProps) => {
  const { children, numberOfLines = 1 } = props;
  if (typeof children !== 'string' || numberOfLines !== 1) return false;
  for (const name in props) {
    if (!PLAIN.has(name) && props[name as keyof TextProps] !== undefined) return false;
  }
  return true;
};

/** React Native's text has a dozen hooks for presses, measures and texts within it: a plain one does without. */
export function Text(props: TextProps) {
  const isInText = use<boolean>(TextAncestorContext);
  const { children, style, numberOfLines, selectable, textBreakStrategy } = props;
  if (textBreakStrategy === 'balanced') {
    return <BrowserText {...props} style={[styles.balanced, style]} />;
  }
  if (isInText || !isPlain(props)) return <BrowserText {...props} />;
  return (
    <div
      dir="auto"
      role={props.role}
      aria-hidden={props['aria-hidden']}
      aria-label={props['aria-label']}
      {...domStyle([
        styles.text$raw,
        numberOfLines && styles.line,
        selectable !== undefined && (selectable ? styles.selectable : styles.fixed),
        style,
      ])}
    >
      {children}
    </div>
  );
}

// As React Native's own, whose place the text takes.
const styles = StyleSheet.create({
  balanced: { textWrap: 'balance' } as object,
  text$raw: {
    backgroundColor: 'transparent',
    border: '0 solid black',
    boxSizing: 'border-box',
    color: 'black',
    display: 'inline',
    font: '14px System',
    listStyle: 'none',
    margin: 0,
    padding: 0,
    position: 'relative',
    textAlign: 'start',
    textDecoration: 'none',
    whiteSpace: 'pre-wrap',
    wordWrap: 'break-word',
  } as object,
  selectable: { userSelect: 'text' },
  fixed: { userSelect: 'none' },
  line: {
    maxWidth: '100%',
    overflow: 'hidden',
    textOverflow: 'ellipsis',
    whiteSpace: 'nowrap',
    wordWrap: 'normal',
  } as object,
});
