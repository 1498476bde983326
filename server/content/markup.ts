import type { Mention, TextEntity, TextEntityType } from '@/messages/types';

import { people } from './people';

const types: Record<string, TextEntityType> = {
  b: 'bold',
  i: 'italic',
  u: 'underline',
  s: 'strikethrough',
  code: 'code',
  spoiler: 'spoiler',
  pre: 'pre',
  quote: 'blockquote',
  a: 'text_url',
};

/** Nobody counts offsets by hand: `<b>`, `<quote>`, `<a https://…>` and `<@ 5>` become ranges. */
export function readMarkup(source: string) {
  const entities: TextEntity[] = [];
  const mentions: Mention[] = [];
  const open: TextEntity[] = [];
  let text = '';
  let end = 0;
  for (const match of source.matchAll(
    /<(\/?)(b|i|u|s|code|spoiler|pre|quote|a|@)(?: ([^<>]+))?>/g,
  )) {
    const [tag, closing, name, value] = match;
    text += source.slice(end, match.index);
    end = match.index + tag.length;
    if (name === '@') {
      const label = nameInText(Number(value));
      mentions.push({ userId: Number(value), offset: text.length, length: label.length });
      text += label;
    } else if (closing) {
      const entity = open.pop();
      if (entity?.type !== types[name]) throw new Error(`${tag} closes nothing in: ${source}`);
      entity.length = text.length - entity.offset;
    } else {
      const entity: TextEntity = { type: types[name], offset: text.length, length: 0 };
      if (value) entity.url = value;
      entities.push(entity);
      open.push(entity);
    }
  }
  if (open.length > 0) throw new Error(`An open ${open[0].type} in: ${source}`);
  return { text: text + source.slice(end), entities, mentions };
}

/** People with a handle are mentioned by it, the others by their name. */
export function nameInText(personId: number) {
  const person = people.find(({ id }) => id === personId);
  if (!person) throw new Error(`Nobody has the id ${personId}`);
  return person.handle ? `@${person.handle}` : person.name;
}
