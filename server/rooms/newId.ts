import { randomBytes } from 'node:crypto';

/** The prefix tells clients what the id belongs to. */
export const newId = (prefix: string) => prefix + randomBytes(9).toString('hex');
