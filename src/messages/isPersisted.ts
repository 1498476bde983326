import type { Message } from './types';

/** The server has it. */
export const isPersisted = ({ id, pending, failed }: Message) => id > 0 && !pending && !failed;
