/*
 * Checks how bot commands are cleaned up into a menu and how the start command is put together.
 */
import { botStartCommand, buildBotCommandMenu } from './rules';

test('the command menu has every usable command once, in the bot’s order', () => {
  // The index serves as the description, so '0' on /help proves that the first of the two won.
  const commands = [' help ', 'menu', '', 'help'].map((command, index) => ({
    command,
    description: String(index),
  }));
  expect(buildBotCommandMenu(commands)).toEqual([
    { text: '/help', command: 'help', description: '0' },
    { text: '/menu', command: 'menu', description: '1' },
  ]);
});

test.each([
  [undefined, '/start'],
  ['  ', '/start'],
  [' from-ad ', '/start from-ad'],
])('the payload %j gives %j', (payload, command) => {
  expect(botStartCommand(payload)).toBe(command);
});
