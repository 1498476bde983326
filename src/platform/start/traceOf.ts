/** Their messages come from the engine and speak of the code; other errors may quote texts and keys. */
const OF_THE_ENGINE = ['TypeError', 'ReferenceError', 'RangeError'];

const VALUES = /".*"|\S+:\/\/\S+/gs;

const isFrame = (line: string) => /^\s+at /.test(line);

/** What an error says of the code, for logs that others can read. */
export const traceOf = (error: unknown) => {
  if (!(error instanceof Error)) return `Uncaught ${typeof error}`;
  const { name, message, stack = '' } = error;
  const { code } = error as { code?: unknown };
  const what = [name, ...(typeof code === 'string' && /^\w+$/.test(code) ? [code] : [])];
  if (OF_THE_ENGINE.includes(name)) what.push(message.replace(VALUES, '…'));
  const frames = stack.slice(stack.indexOf(message) + message.length).split('\n');
  return [`Uncaught ${what.join(': ')}`, ...frames.filter(isFrame)].join('\n');
};
