/** What this device has answered without knowing yet whether the server has taken note. */
const underWay = new Map<string, Promise<unknown>>();

/** Calls whose last answer has got lost: to the server, this device may be in them. */
export const unheardAnswers = new Set<string>();

export const answerUnderWay = (callId: string) => underWay.get(callId);

/** A second press shares the first one's answer. */
export const answerOnce = <Result>(callId: string, answer: () => Promise<Result>) => {
  const earlier = underWay.get(callId) as Promise<Result> | undefined;
  if (earlier) return earlier;
  const mine = answer().finally(() => {
    if (underWay.get(callId) === mine) underWay.delete(callId);
  });
  underWay.set(callId, mine);
  return mine;
};

export const forgetAnswers = () => {
  underWay.clear();
  unheardAnswers.clear();
};
