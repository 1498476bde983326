import assert from 'node:assert/strict';

import type { Locator, Page } from 'playwright-core';

import { restingPlace } from './steps';

/** What the action sheet does under a finger, tried in the gallery; `url` is any address of the server. */
export async function sheetJourney(page: Page, url: string) {
  const samples = page.getByTestId('sheet-samples');
  const sheet = page.locator('#zl-action-sheet');
  const overlay = page.locator('#zl-action-overlay');
  const dismissed: string[] = [];

  const open = async (sample: string) => {
    await samples.getByRole('button', { name: sample, exact: true }).click();
    await sheet.waitFor();
    await restingPlace(sheet);
  };
  const press = (name: string) => overlay.getByRole('button', { name, exact: true }).click();
  const shows = async (text: string) => {
    await sheet.getByText(text, { exact: true }).waitFor();
    await restingPlace(sheet);
  };
  /** Every sheet so far ended once, in order, and the last button pressed was this one. */
  const closed = async (chosen: string, ...names: string[]) => {
    await overlay.waitFor({ state: 'detached' });
    dismissed.push(...names);
    await outcome(chosen, false);
  };
  const outcome = async (chosen: string, isOpen: boolean) => {
    const line = `Выбрано: ${chosen}. Закрыто: ${dismissed.join(', ')}. Открыто: ${isOpen ? 'да' : 'нет'}.`;
    await samples.getByText(line, { exact: true }).waitFor();
  };

  await page.setViewportSize({ width: 412, height: 915 });
  await page.goto(new URL('/dev/ui', url).href);

  // Three ways to cancel; what comes while the sheet closes changes nothing.
  await open('Вопрос');
  await page.mouse.click(200, 20);
  await page.keyboard.press('Escape');
  await closed('Отмена', 'подтверждение');
  await open('Сообщение');
  await page.keyboard.press('Escape');
  await page.keyboard.press('Escape');
  await closed('Отмена', 'сообщение');

  await open('Вопрос');
  const rest = await boxOf(sheet);
  const button = await boxOf(sheet.getByRole('button', { name: 'Удалить', exact: true }));
  await drag(page, button.y + 10, 40);
  await restingPlace(sheet);
  assert.ok(Math.abs((await boxOf(sheet)).y - rest.y) < 1, 'a short drag springs back');
  await drag(page, rest.y + 10, rest.height * 0.6);
  await closed('Отмена', 'подтверждение');

  // A sheet shown by a button of another takes its place while that one closes.
  await open('Меню');
  await press('Удалить');
  await shows('Удалить сообщение?');
  dismissed.push('меню');
  await outcome('Отмена', true);
  await press('Удалить');
  await closed('Удалить', 'подтверждение');

  // A menu keeps clear of what was pressed, and a menu at the same place grows out of it.
  await open('Меню у сообщения');
  const bubble = await boxOf(
    samples.getByRole('button', { name: 'Меню у сообщения', exact: true }),
  );
  const menu = await boxOf(sheet);
  const bar = await boxOf(page.locator('#zl-action-bar'));
  for (const [name, box] of Object.entries({ menu, bar })) {
    assert.ok(inWindow(page, box), `the ${name} is in the window`);
    assert.ok(!overlap(box, bubble), `the ${name} leaves the message in sight`);
  }
  assert.ok(!overlap(bar, menu), 'the bar and the menu lie side by side');
  await press('Удалить');
  await shows('Удалить сообщение?');
  dismissed.push('меню сообщения');
  await outcome('Удалить', true);
  const next = await boxOf(sheet);
  const kept = menu.y > bubble.y ? next.y - menu.y : next.y + next.height - menu.y - menu.height;
  assert.ok(Math.abs(kept) < 1 && next.x === menu.x, 'the confirmation stays at the message');
  await page.keyboard.press('Escape');
  await closed('Отмена', 'подтверждение');

  await open('Меню у сообщения');
  const blocked = overlay.getByRole('button', { name: 'Обожаю — не больше трёх реакций' });
  assert.ok(await blocked.isDisabled(), 'a fourth reaction is refused');
  await press('Нравится');
  await closed('like', 'меню сообщения');

  // However long the text, the buttons stay in sight; a scrolled text scrolls back before it drags.
  await open('Длинный текст');
  const long = await boxOf(sheet);
  assert.ok(inWindow(page, long), 'a long text stays in the window');
  await page.mouse.move(200, long.y + long.height / 2);
  await page.mouse.wheel(0, 300);
  await restingPlace(sheet.getByText('1. Текст'));
  await drag(page, long.y + long.height * 0.3, long.height * 0.5);
  await restingPlace(sheet);
  assert.equal((await boxOf(sheet)).y, long.y, 'a scrolled text is not dragged');
  await press('Принять');
  await closed('Принять', 'длинный текст');

  await page.setViewportSize({ width: 1280, height: 800 });
  await open('Длинный список');
  const card = await boxOf(sheet);
  assert.ok(card.width === 420 && inWindow(page, card), 'a tablet shows a card');
  assert.ok(Math.abs(card.x + card.width / 2 - 640) < 1, 'in the middle');
  await page.keyboard.press('Escape');
  await closed('Отмена', 'длинный список');
}

type Box = NonNullable<Awaited<ReturnType<Locator['boundingBox']>>>;

async function boxOf(locator: Locator): Promise<Box> {
  const box = await locator.boundingBox();
  assert.ok(box, 'is on screen');
  return box;
}

async function drag(page: Page, y: number, distance: number) {
  await page.mouse.move(200, y);
  await page.mouse.down();
  await page.mouse.move(200, y + distance, { steps: 10 });
  // A finger that rests before it is lifted flings nothing.
  await page.waitForTimeout(200);
  await page.mouse.up();
}

const inWindow = (page: Page, box: Box) => {
  const { width, height } = page.viewportSize()!;
  return box.x >= 0 && box.y >= 0 && box.x + box.width <= width && box.y + box.height <= height;
};

const overlap = (a: Box, b: Box) =>
  a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
