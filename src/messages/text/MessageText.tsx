import type { StyleProp, TextStyle } from 'react-native';

import { Text } from '@/ui/text';

import { decodeEntities } from '../decodeEntities';
import { MESSAGE_TEXT_MAX } from '../splitMessage';
import type { Mention, Message, TextEntity } from '../types';
import { endDirections } from './endDirections';
import { buildRichText, entitiesFromLegacy } from './richText';
import { RichText } from './RichText';
import type { SpanPressContext } from './spanPress';
import { textBlocks } from './textRuns';

export interface MessageTextProps {
  /** As the server sends it. */
  text: string;
  style?: StyleProp<TextStyle>;
  linkColor?: string;
  mentions?: Mention[];
  entities?: TextEntity[];
  links?: Message['links'];
  press?: SpanPressContext;
  /** Blanks that follow the last letter, where the host draws something of its own. */
  tail?: string;
}

const MAY_HOLD_LINKS = /@|www\.|https?:/i;

/** Most messages: they cost no more than any other text. */
const isPlain = (text: string, ...ranges: (readonly unknown[] | undefined)[]) =>
  text.length <= MESSAGE_TEXT_MAX &&
  !ranges.some((list) => list?.length) &&
  !MAY_HOLD_LINKS.test(text);

export function MessageText({
  text,
  style,
  linkColor,
  mentions,
  entities,
  links,
  press,
  tail = '',
}: MessageTextProps) {
  const decoded = decodeEntities(text);
  if (isPlain(decoded, entities, mentions, links)) {
    return <Text style={style}>{endDirections(decoded) + tail}</Text>;
  }

  const model = buildRichText(decoded, entitiesFromLegacy(entities, links), mentions);
  return (
    <RichText
      blocks={textBlocks(model)}
      style={style}
      linkColor={linkColor}
      press={press}
      tail={tail}
    />
  );
}
