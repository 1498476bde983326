import { PHONE, startApp, TABLET, type App } from './browser';

let app: App;

beforeAll(async () => (app = await startApp()));
afterAll(() => app.close());

test('the page opens, connects, and comes back after a cut', async () => {
  for (const viewport of [PHONE, TABLET]) {
    const page = await app.open('/', { viewport });
    await page.getByText('Есть связь с сервером').waitFor();
    expect(await page.title()).toBe('Зелори');
  }
  const page = await app.open();
  await page.getByText('Есть связь с сервером').waitFor();
  app.server.faults.cut();
  await page.getByText('Нет связи — подключаемся…').waitFor();
  await page.getByText('Есть связь с сервером').waitFor();
});

test('a stored session is restored and keeps its chat list on the device', async () => {
  const { server } = app;
  const session = { name: 'secure:auth_jwt', value: server.tokenFor(2) };
  const origins = [{ origin: server.url, localStorage: [session] }];
  const page = await app.open('/', { storageState: { cookies: [], origins } });
  await page.waitForFunction(() =>
    localStorage.getItem('chatcache:1:2:index')?.includes('Верескова'),
  );
});
