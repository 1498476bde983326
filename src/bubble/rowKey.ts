import type { Message } from '@/messages/types';

/** Stays when the server gives a sent message its id. */
export const rowKeyOf = ({ id, clientId }: Message) => clientId ?? String(id);
