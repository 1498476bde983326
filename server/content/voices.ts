/*
 * Binds each speaker's id once, so that a talk names the voice and `by` fills in `from`.
 */
import { by } from './talk';

export const anya = by(1);
export const max = by(2);
export const mama = by(3);
export const papa = by(4);
export const dasha = by(5);
export const lesha = by(6);
export const katya = by(7);
export const timur = by(8);
export const olga = by(9);
export const gleb = by(10);
export const grandma = by(11);
export const artyom = by(12);
export const polivaika = by(301);
