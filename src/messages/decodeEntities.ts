const NAMED = new Map([
  ['amp', '&'],
  ['lt', '<'],
  ['gt', '>'],
  ['quot', '"'],
  ['apos', "'"],
  ['nbsp', ' '],
]);

const ENTITY = /&(?:([A-Za-z]+)|#(\d+)|#x([\dA-Fa-f]+));/g;

const isCharacter = (code: number) =>
  code > 0 && code <= 0x10ffff && !(code >= 0xd800 && code <= 0xdfff);

/** Server texts are HTML-entity encoded. One pass, so that an encoded "&lt;" stays readable as such. */
export const decodeEntities = (text: string | null | undefined): string => {
  if (typeof text !== 'string') return '';
  if (!text.includes('&')) return text;
  return text.replace(ENTITY, (written, name?: string, decimal?: string, hex?: string) => {
    if (name) return NAMED.get(name) ?? written;
    const code = decimal ? Number(decimal) : parseInt(hex!, 16);
    return isCharacter(code) ? String.fromCodePoint(code) : written;
  });
};
