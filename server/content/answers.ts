import { type Kind, replies } from './replies';

interface Answer {
  typingMs: number;
  text: string;
}

const longFrom = 220;

/** Tried in this order; the letters around a word must end, since "пока" also begins "показать". */
const signs: [Kind, RegExp][] = [
  [
    'feeling',
    /как (ты|вы|дела|жизнь|настроение|самочувствие|поживаешь|поживаете|сам|сама)(?![а-яё])/,
  ],
  ['thanks', /спасибо|спасиб|благодарю|(?<![а-яё])спс(?![а-яё])/],
  ['farewell', /спокойной ночи|до завтра|до встречи|(?<![а-яё])пока(?![а-яё])[^?]*$/],
  [
    'plan',
    /(?<![а-яё])(пойд[её]м|пошли|поехали|давай|давайте|встретимся|увидимся|созвонимся)(?![а-яё])/,
  ],
  ['laugh', /(аха|хах|хех|😂|🤣|😆)/],
  ['question', /\?/],
  ['greeting', /^(привет|здравствуй|здорово|добр(ое|ый|ого)|хай|салют|алло|ау)/],
];

function kindOf(text: string): Kind {
  const plain = text.trim().toLowerCase();
  if (!plain) return 'photo';
  if (plain.length > longFrom) return 'long';
  return signs.find(([, sign]) => sign.test(plain))?.[0] ?? 'other';
}

/**
 * What a person writes back in a one-to-one chat, or null when they don't answer by themselves.
 * `history` is how many answers they gave in this chat before: it moves on through their lines.
 */
export function answerTo(personId: number, text: string, history: number): Answer | null {
  const voice = replies[personId];
  if (!voice) return null;
  const lines = voice.lines[kindOf(text)];
  const answer = lines[history % lines.length];
  return {
    text: answer,
    typingMs: Math.min(7000, 900 + Math.round(answer.length * voice.msPerLetter)),
  };
}
