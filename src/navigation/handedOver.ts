import { atLogout } from '@/store/sameSession';

/**
 * What one screen hands to the next in its address, though no address from elsewhere may say it: what to send, or to
 * publish. It counts until the app ends, or its user leaves.
 */
const texts = new Set<string>();
atLogout('handedOver', () => texts.clear());

export const handOver = (text: string) => {
  texts.add(text);
  return text;
};

export const isHandedOver = (text: string) => texts.has(text);
