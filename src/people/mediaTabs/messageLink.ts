import { asFilledText, recordsOf } from '@/lib/readers';
import { decodeEntities } from '@/messages/decodeEntities';
import { firstLink, toExternalUrl } from '@/messages/text/links';
import type { Message } from '@/messages/types';

/** Some messages that the server finds for their links have nothing else to tell where they lead. */
type LinkMessage = Message & { attachmentUrl?: unknown };

const firstUrl = (list: readonly { url?: unknown }[]) =>
  list.map(({ url }) => asFilledText(url)).find(Boolean);

/** Where a message with a link leads, or null. */
export const messageLinkUrl = ({ text, entities, links, attachmentUrl }: LinkMessage) => {
  const link =
    firstLink(decodeEntities(text ?? '')) ??
    firstUrl(recordsOf(entities).filter(({ type }) => type === 'text_url')) ??
    firstUrl(recordsOf(links)) ??
    asFilledText(attachmentUrl);
  return link ? toExternalUrl(link) : null;
};

const HOST = /^https?:\/\/(?:[^\\/?#]*@)?([^\\/?#:]+)/i;

export const linkDisplayHost = (url: string) =>
  HOST.exec(url)?.[1]
    .toLowerCase()
    .replace(/^www\./, '') ?? url;
