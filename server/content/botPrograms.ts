import type { InlineKeyboard } from '@/messages/types';

interface BotAnswer {
  text: string;
  keyboard?: InlineKeyboard;
}

/** Answers the last of the user's messages; what came before may matter. */
type Program = (said: readonly string[], botName: string) => BotAnswer;

const commandIn = (text = '') => {
  const [command, ...rest] = text.trim().split(/\s+/);
  return { command, rest: rest.join(' ') };
};

const plantsIn = (said: readonly string[]) => [
  'Базилик',
  ...said.map(commandIn).flatMap(({ command, rest }) => (command === '/add' && rest) || []),
];

const listed = (lines: string[]) => lines.map((line) => `• ${line}`).join('\n');

const waterPlants: Program = (said) => {
  const text = said.at(-1) ?? '';
  const { command, rest } = commandIn(text);
  const plants = plantsIn(said);
  switch (command) {
    case '/start':
      return {
        text: 'Здравствуйте! Я Поливайка. Помню, кого и когда поливать, чтобы вам не пришлось.\n\n/add — добавить растение\n/today — кого полить сегодня\n/list — все ваши растения',
      };
    case '/help':
      return {
        text: 'Напишите /add и имя растения, и я напомню, когда его полить. Кого полить сегодня, скажет /today.',
      };
    case '/add':
      return { text: rest ? 'Какое это растение?' : 'Как его зовут? Например: /add Фикус' };
    case '/list':
      return { text: `У вас живут:\n\n${listed(plants)}` };
    case '/today':
      return {
        text: `Сегодня хотят пить:\n\n${listed(plants.slice(-2))}`,
        keyboard: [
          [
            { text: 'Полито', callbackData: 'today:watered' },
            { text: 'Напомнить позже', callbackData: 'today:later' },
          ],
        ],
      };
  }
  const { command: before, rest: name } = commandIn(said.at(-2));
  if (before === '/add' && name) {
    return { text: `Записала: ${name}, ${text.toLowerCase()}. Поливать раз в 7 дней.` };
  }
  if (/готово|полил/i.test(text)) return { text: 'Отлично! Следующий раз — через неделю.' };
  return { text: 'Этого я не поняла. Что я умею, расскажет /help' };
};

/** Stands behind each new bot, whose owner has no way to run a program here. */
const repeatAll: Program = (said, botName) => {
  const text = said.at(-1) ?? '';
  const { command, rest } = commandIn(text);
  if (command === '/start') {
    const origin = rest && `\n\nВы пришли по ссылке с меткой «${rest}».`;
    return {
      text: `Здравствуйте! Я ${botName}. Своей программы у меня ещё нет, поэтому я повторяю всё, что мне пишут.${origin}`,
      keyboard: [[{ text: 'Проверить кнопку', callbackData: 'repeat:button' }]],
    };
  }
  if (command === '/help') {
    return { text: 'Напишите что-нибудь, и я это повторю. Начать сначала — /start' };
  }
  return { text: text || 'Красиво! Но повторить я могу только текст.' };
};

const programs: Record<number, Program> = { 301: waterPlants };

export const programOf = (botId: number) => programs[botId] ?? repeatAll;
