/**
 * What the protocol leaves to a server, and other servers do differently. `HABITS=7` takes up about half of
 * the habits, `HABITS=7:late,twice` just these; none are the default.
 */
const ALL = [
  /** Events come up to some seconds after the answer to what caused them. */
  'late',
  /** Answers come after the events that the request caused, and overtake one another. */
  'slow',
  'twice',
  /** Events that carry a number, or stand for themselves, come whenever they like. */
  'jumbled',
  /** What is empty is left out, null, or an empty value. */
  'empty',
  /** Fields, events, and kinds of things that nobody knows yet. */
  'newer',
  /** Older forms of answers and events, where there are two. */
  'older',
  'unsorted',
  'shortPages',
  /** A page begins with what ended the one before, as when something is added in between. */
  'overlapping',
  /** People are named without their records. */
  'unnamed',
  /** An answer that nobody reads says nothing. */
  'mute',
  /** Refusals, and successes over HTTP, have codes that nobody listed. */
  'otherCodes',
  /** Now and then a question or a message is refused, and taken when it comes again. */
  'busy',
  /** Chats that somebody may not read are missing in the answer. */
  'gaps',
  /** What was deleted is still listed, as deleted. */
  'deleted',
  'bigIds',
  /** The clock differs from the phone's by some minutes. */
  'clock',
  /** Of its chats, a device that has the list hears only what is new, and null where there is no last message. */
  'brief',
] as const;

type Habit = (typeof ALL)[number];

export class Mood {
  readonly habits: ReadonlySet<Habit>;
  private readonly seed: number;
  private state: number;

  constructor(setting = '') {
    const [seed, names] = setting.split(':');
    this.state = this.seed = Number(seed) || 0;
    const drawn = ALL.filter(() => setting && this.random() < 0.5);
    const chosen = names ? names.split(',') : drawn;
    const unknown = chosen.filter((name) => !ALL.includes(name as Habit));
    if (unknown.length) throw new Error(`HABITS knows no ${unknown}; there are ${ALL.join(', ')}`);
    this.habits = new Set(chosen as Habit[]);
  }

  has(habit: Habit) {
    return this.habits.has(habit);
  }

  random() {
    // Mulberry32: neighbouring seeds have nothing in common.
    this.state = (this.state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(this.state ^ (this.state >>> 15), 1 | this.state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  }

  oneOf<T>(list: readonly T[]): T {
    return list[Math.floor(this.random() * list.length)];
  }

  /** The same at every time, since a server tells the same thing in the same way. */
  formOf<T>(name: string, forms: readonly T[]): T {
    let sum = this.seed;
    for (const letter of name) sum = (sum * 31 + letter.charCodeAt(0)) % 1000003;
    return forms[sum % forms.length];
  }
}
