import { atLogout } from '@/store/sameSession';

/** Whether what each session asks for once at its start has been asked for. */
let primed = false;

export const isSessionPrimed = () => primed;

export const markSessionPrimed = () => {
  primed = true;
};

export const resetSessionPriming = () => {
  primed = false;
};
atLogout('priming', resetSessionPriming);
