/** What a bot does when somebody presses one of its buttons, by the button's data. */
export const buttonAnswers: Record<string, { toast?: string; rewritten?: string }> = {
  'basil:watered': { rewritten: 'Базилик полит и отодвинут от окна. Хороших выходных! 🌿' },
  'basil:later': { toast: 'Напомню завтра утром' },
  'basil:photo': {},
};
