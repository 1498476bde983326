// What people do in more than one of the tests.
import type { Page } from 'playwright-core';

/** For `waitFor`. */
export const isGone = { state: 'detached' } as const;

export const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true });

/** Of several with this name the one on top. */
export const press = (page: Page, name: string | RegExp) => button(page, name).last().click();

/** The row of a message. */
export const message = (page: Page, text: string) =>
  page.locator('[id^=zl-msg-]').filter({ has: page.getByText(text, { exact: true }) });

export const words = (page: Page, text: string) =>
  message(page, text).getByText(text, { exact: true });

/** Lifts the finger once the menu is there. */
export const openMenu = async (page: Page, text: string) => {
  await words(page, text).hover();
  await page.mouse.down();
  await page.locator('#zl-focus-menu').waitFor({ state: 'attached' });
  await page.mouse.up();
};

/** In the menu of a message. */
export const choose = async (page: Page, text: string, action: string) => {
  await openMenu(page, text);
  await press(page, action);
};
