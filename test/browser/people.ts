// Who lives in the local server's world.
export const ANYA = 1;
export const MAXIM = 2;
export const ELENA = 3;
export const NIKOLAI = 4;
export const DASHA = 5;
export const LYOSHA = 6;
export const TIMUR = 8;
export const OLGA = 9;
export const GLEB = 10;
export const TAMARA = 11;
