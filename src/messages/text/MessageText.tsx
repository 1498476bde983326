import type { StyleProp, TextStyle } from 'react-native';

import { Text } from '@/ui/text';

import { decodeEntities } from '../decodeEntities';
import { MESSAGE_TEXT_MAX } from '../splitMessage';
import type { Mention, Message, TextEntity } from '../types';
import { buildRichText, entitiesFromLegacy } from './buildRichText';
import { endDirections } from './endDirections';
import { RichText } from './RichText';
import { textBlocks } from './textRuns';

interface MessageTextProps {
  /** As the server sends it. */
  text: string;
  style?: StyleProp<TextStyle>;
  linkColor?: string;
  mentions?: Mention[];
  entities?: TextEntity[];
  links?: Message['links'];
  /** Of a link, a mention or a spoiler; it gets the link's address. */
  onLongPress?: (link?: string) => void;
  /** Blanks that follow the last letter, where the host draws something of its own. */
  tail?: string;
}

const MAY_HOLD_LINKS = /@|www\.|https?:/i;

/** Most messages: they cost no more than any other text. */
const isPlain = (text: string, ...ranges: (readonly unknown[] | undefined)[]) =>
  text.length <= MESSAGE_TEXT_MAX &&
  !ranges.some((list) => list?.length) &&
  !MAY_HOLD_LINKS.test(text);

const drawText = (text: string, props: MessageTextProps) => {
  const { style, linkColor, mentions, entities, links, onLongPress, tail = '' } = props;
  if (isPlain(text, entities, mentions, links)) {
    return <Text style={style}>{endDirections(text) + tail}</Text>;
  }
  const model = buildRichText(text, entitiesFromLegacy(entities, links), mentions);
  return (
    <RichText
      blocks={textBlocks(model)}
      style={style}
      linkColor={linkColor}
      onLongPress={onLongPress}
      tail={tail}
    />
  );
};

export const MessageText = (props: MessageTextProps) => drawText(decodeEntities(props.text), props);

/** For a text that is decoded already, like a forwarded one. */
export const DecodedText = (props: MessageTextProps) => drawText(props.text, props);
