interface ButtonAnswer {
  /** A notice for whoever pressed it. */
  toast?: string;
  /** Takes the place of the message and its buttons. */
  rewritten?: string;
  /** A new message. */
  said?: string;
}

/** What a bot does when somebody presses one of its buttons, by the button's data. */
export const buttonAnswers: Record<string, ButtonAnswer> = {
  'basil:watered': { rewritten: 'Базилик полит и отодвинут от окна. Хороших выходных! 🌿' },
  'basil:later': { toast: 'Напомню завтра утром' },
  'basil:photo': {
    said: 'Листья упругие и смотрят вверх, а земля под ними чуть влажная. Если листья повисли, базилик просит пить.',
  },
  'today:watered': { rewritten: 'Все напились. Следующий раз — через неделю 🌿' },
  'today:later': { toast: 'Напомню вечером' },
  'repeat:button': { toast: 'Кнопка работает' },
};
