/**
 * Asks at once, and again a while after each answer: on a slow line no questions pile up. An answer that was
 * overtaken by a newer question, or comes after the end, is dropped.
 */
export const poll = <Answer>(
  ask: () => Promise<Answer>,
  onAnswer: (answer: Answer) => void,
  pauseMs: number,
) => {
  let newest = 0;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const askNow = async () => {
    clearTimeout(timer);
    const turn = ++newest;
    const answer = await ask();
    if (turn !== newest) return;
    onAnswer(answer);
    timer = setTimeout(() => void askNow(), pauseMs);
  };
  void askNow();
  return {
    askNow: () => void askNow(),
    stop: () => {
      newest += 1;
      clearTimeout(timer);
    },
  };
};
