/** One (1, 21, 101), few (2 to 4, 22 to 24) and many (0, 5 to 20, 111). */
type PluralForms = readonly [one: string, few: string, many: string];

export function pluralRu(count: number, [one, few, many]: PluralForms) {
  // The last two digits decide: 111 leaves 11, 121 leaves 21, and -1 counts as 1.
  const rest = Math.abs(count) % 100;
  // Comes before the last digit is looked at, or 12 would be few because of its 2.
  if (rest > 10 && rest < 20) return many;
  const digit = rest % 10;
  if (digit > 1 && digit < 5) return few;
  return digit === 1 ? one : many;
}

/**
 * Binds the forms once; the label then needs only the count.
 */
const counted = (forms: PluralForms) => (count: number) => `${count} ${pluralRu(count, forms)}`;

export const membersLabel = counted(['участник', 'участника', 'участников']);
export const subscribersLabel = counted(['подписчик', 'подписчика', 'подписчиков']);
export const messagesLabel = counted(['сообщение', 'сообщения', 'сообщений']);
