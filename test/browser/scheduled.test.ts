/*
 * Loses the answer to a scheduled message, so that the app reports a failure although the server
 * has the message, and gives the text back for another try. Since the user has meanwhile seen the
 * message in the list, scheduling the text again must create a second one and not pass for a
 * repetition of the first.
 */
import { startApp, type App } from './browser';
import { ANYA, ELENA } from './people';
import { button, longPress, press } from './steps';

let app: App;
beforeAll(async () => (app = await startApp()));
afterAll(() => app.close());

test('whoever has seen a message that is scheduled after all gets a second one', async () => {
  const { faults, world } = app.server;
  const page = await app.openAs(ANYA, `/chat/user/${ELENA}`);
  const input = page.getByRole('textbox', { name: 'Сообщение' });
  const schedule = async (time: string) => {
    await longPress(button(page, 'Отправить'), button(page, 'Отправить позже'));
    await press(page, 'Отправить позже');
    await press(page, time);
    await press(page, /^Отправить · /);
  };
  const scheduled = () => world.scheduled.of(ANYA).length;

  await input.fill('Прими таблетку');
  faults.holdAnswers('message');
  await schedule('Завтра в 19:00');
  await expect.poll(scheduled).toBe(1);
  // The cut loses the held answer, and these refusals keep the app from looking up whether the
  // message was scheduled.
  for (let i = 0; i < 2; i++) faults.refuseNext('getScheduledMessages', ['FORBIDDEN']);
  faults.cut();
  await page.getByText('Не удалось отложить').first().waitFor();
  await press(page, 'OK');
  faults.clear();

  await press(page, 'Назад');
  await page.getByText('Настройки').last().click();
  await press(page, 'Запланированные');
  await page.getByText('Прими таблетку').last().waitFor();
  await press(page, 'Назад');
  await page.getByText('Чаты').last().click();
  await page.getByText('Елена Верескова').first().click();
  await expect.poll(() => input.inputValue()).toBe('Прими таблетку');
  await schedule('Через 1 час');
  await expect.poll(scheduled).toBe(2);
});
