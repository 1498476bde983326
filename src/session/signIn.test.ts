// @vitest-environment jsdom
import { startServer, type LocalServer, type ServerOptions } from '../../server/start';
import { startClient } from '../../test/client';

const PHONE = '+70551234567';

let server: LocalServer;
/**
 * Each opened app is recorded here, so the cleanup also closes those a test has left open.
 */
const apps: { close(): void }[] = [];

/**
 * Passing the storage of an earlier app imitates a restart on the same device.
 */
const openApp = async (storage?: Map<string, string>) => {
  const load = async () => ({
    ...(await import('./captcha/captchaRequired')),
    ...(await import('./signIn')),
    ...(await import('./signInTexts')),
    ...(await import('./invitations/redeemAndEnter')),
    ...(await import('@/lib/config')),
    ...(await import('@/sync/catchUp/resumeForeground')),
  });
  const app = await startClient(server, load, storage);
  apps.push(app);
  // Nobody wants to wait a second for each cut.
  app.Messenger.on('connect', () => app.Messenger.socket?.io.reconnectionDelay(10));
  await app.open();
  return { ...app, auth: () => app.state().auth };
};

const start = async (options: ServerOptions = {}) => {
  server = await startServer({ quiet: true, ...options });
  return openApp();
};

afterEach(async () => {
  // `splice(0)` empties the list while handing it over, so the next test starts without old apps.
  for (const app of apps.splice(0)) app.close();
  await server.close();
  // Fails a test whose own checks passed if the server has noted a complaint.
  expect(server.complaints).toEqual([]);
});

test('a new number signs in with a code and a name, and stays signed in', async () => {
  const { api, auth, dispatch, storage, close } = await start();
  expect(auth().phase).toBe('loggedOut');
  // Null means that this number needs no captcha.
  expect(await dispatch(api.captchaRequired(PHONE))).toBeNull();
  expect(await dispatch(api.requestCode(PHONE))).toBe(true);
  expect(auth()).toMatchObject({ phase: 'codeSent', phone: PHONE, mode: 'SMS' });

  const wrong = { verdict: 'error', message: 'Неверный код' };
  // A wrong code returns the phase to codeSent, so the right one can be tried without requesting
  // again.
  expect(await dispatch(api.confirmCode(PHONE, '2222'))).toEqual(wrong);
  expect(auth().phase).toBe('codeSent');
  expect(await dispatch(api.confirmCode(PHONE, '1111'))).toEqual({ verdict: 'needName' });

  // The blank key at the end is trimmed to nothing, so it isn't sent as an invitation key.
  const register = (name: string) => dispatch(api.registerWithName(PHONE, '1111', name, '', ' '));
  expect(await register('О★')).toEqual({
    ok: false,
    message: 'Имя содержит недопустимые символы',
  });
  // The same code still works after the refused name, so the user only has to correct the name.
  expect(await register('Олег')).toEqual({ ok: true });
  await vi.waitFor(() => expect(auth().phase).toBe('authenticated'));
  const { userId } = auth();
  expect(storage.get(`invite:onboarding:${userId}`)).toBe('pending');

  close();
  // The new app gets only the old storage, so reaching the same user id proves that the session
  // was saved.
  const again = await openApp(storage);
  await vi.waitFor(() => expect(again.auth()).toMatchObject({ phase: 'authenticated', userId }));
});

test('a refused code is explained', async () => {
  const { api, auth, dispatch } = await start();
  const refusals = [
    ['+79001234567', 'sms', 'Неверный формат номера'],
    ['+70000000010', 'sms', 'Код не отправлен: проверка «я не робот» не пройдена.'],
    ['+70000000011', 'sms', 'SMS для этого номера недоступны.'],
    ['+70000000012', 'call', 'Отправка кода на этот номер недоступна.'],
    ['+70000000013', 'sms', 'Номер временно заблокирован'],
  ] as const;
  // In each case requestCode returns false and leaves the reason in `auth.error`; the texts come
  // either from the refusal itself or from the number's limits.
  for (const [phone, channel, text] of refusals) {
    expect(await dispatch(api.requestCode(phone, channel))).toBe(false);
    expect(auth().error).toContain(text);
  }

  const captcha = await dispatch(api.captchaRequired('+70000000010'));
  expect(captcha).toEqual({ siteKey: 'local' });
  // Gets a real token from the local server, as passing the captcha page would.
  const passed = await fetch(`${server.url}/webview/pass`, { method: 'POST' });
  const { token } = await passed.json();
  const requestWith = (proof: string) => dispatch(api.requestCode('+70000000010', 'sms', proof));
  expect(await requestWith('made up')).toBe(false);
  expect(await requestWith(token)).toBe(true);
  expect(auth()).toMatchObject({ phase: 'codeSent', error: null });
  // The token was used up by the request before, so the same one is refused the second time.
  expect(await requestWith(token)).toBe(false);

  // Limits that say nothing don't explain anything either.
  server.faults.answerNext('getPhoneLimits', { status: true });
  // The limits reply lacks `smsAllowed` and `callAllowed`, so no reason can be derived and the
  // general text is used.
  await dispatch(api.requestCode('+70000000011'));
  expect(auth().error).toBe(api.CODE_REQUEST_FALLBACK);
});

test('a token that cannot be read leads back to the code', async () => {
  const { api, auth, dispatch } = await start();
  await dispatch(api.requestCode(PHONE, 'call'));
  // The string isn't empty, so it passes as a token and fails only when it is applied. The phase
  // must not remain at authenticating then.
  server.faults.answerNext('ackPhoneByCall', { jwt: 'nonsense' });
  const verdict = { verdict: 'error', message: 'Некорректный токен' };
  expect(await dispatch(api.confirmCode(PHONE, '1111'))).toEqual(verdict);
  expect(auth()).toMatchObject({ phase: 'codeSent', error: 'Некорректный токен', jwt: null });
});

test('a late yes to a code signs nobody in who has gone back to the number', async () => {
  const { api, auth, dispatch } = await start();
  const [anya, other] = ['+70000000001', '+70000000002'];
  let isOnScreen = true;
  // Two ways to leave: the first only stops awaiting the answer, the second puts another number
  // into the auth state. Each is caught by a different check in `submit`.
  const goOn = [async () => void (isOnScreen = false), () => dispatch(api.requestCode(other))];
  for (const leave of goOn) {
    isOnScreen = true;
    await dispatch(api.requestCode(anya));
    server.faults.holdAnswers('ackPhone2');
    const confirmed = dispatch(api.confirmCode(anya, '1111', () => isOnScreen));
    // Waits until the server has the request, so that the user leaves between the question and its
    // answer.
    await vi.waitFor(() => expect(server.received.at(-1)?.type).toBe('ackPhone2'));
    await leave();
    server.faults.releaseAnswers('ackPhone2');
    expect(await confirmed).toMatchObject({ verdict: 'error' });
    expect(auth()).toMatchObject({ phase: 'codeSent', jwt: null });
  }
  // The second way out has requested a code for the other number last, and the late answer must
  // not have spoilt that.
  expect(await dispatch(api.confirmCode(other, '1111'))).toEqual({ verdict: 'ok' });
  await vi.waitFor(() => expect(auth()).toMatchObject({ phase: 'authenticated', userId: 2 }));
});

test('whichever answer a cut connection swallows, trying again leads in', async () => {
  const { api, auth, dispatch } = await start();
  // Runs a step, cuts the connection once the server has received the given request, and returns
  // what the step made of the lost answer. The faults are cleared afterwards so that the next try
  // gets through.
  const cutDuring = async <Result>(type: string, step: () => Promise<Result>) => {
    server.faults.holdAnswers(type);
    const result = step();
    await vi.waitFor(() => expect(server.received.at(-1)?.type).toBe(type));
    server.faults.cut();
    const value = await result;
    server.faults.clear();
    return value;
  };
  const lost = { message: api.NETWORK_ERROR };
  const request = () => dispatch(api.requestCode(PHONE));
  const confirm = () => dispatch(api.confirmCode(PHONE, '1111'));
  const register = () => dispatch(api.registerWithName(PHONE, '1111', 'Олег'));

  // The result isn't checked; the step only has to end and not block the request that follows.
  await cutDuring('getPhoneLimits', () => dispatch(api.captchaRequired(PHONE)));
  expect(await cutDuring('checkPhone4', request)).toBe(false);
  expect(auth().error).toBe(api.NETWORK_ERROR);
  expect(await request()).toBe(true);

  expect(await cutDuring('ackPhone2', confirm)).toMatchObject(lost);
  expect(auth().phase).toBe('codeSent');
  // The code survives the lost answer: confirming it again gets the verdict that was swallowed.
  expect(await confirm()).toEqual({ verdict: 'needName' });

  expect(await cutDuring('registerByPhone', register)).toMatchObject(lost);
  // The account is there, though the app never heard of it.
  expect(await request()).toBe(true);
  // This cut hits a later request made while entering, after the code was accepted. It must not
  // turn the sign-in into a failure.
  expect(await cutDuring('getInviteConfig', confirm)).toEqual({ verdict: 'ok' });
  await vi.waitFor(() => expect(auth().phase).toBe('authenticated'));
});

test('without a network, nobody waits for an answer', async () => {
  const { api, auth, dispatch, Messenger } = await start({ invitations: 'entry' });
  // Disconnecting alone isn't enough, as the app would connect again; the changed address keeps
  // new connections from reaching the test server.
  const lose = () => {
    Messenger.disconnect();
    Object.assign(api.config, { socketUrl: 'http://127.0.0.1:9' });
  };
  lose();
  expect(await dispatch(api.captchaRequired(PHONE))).toBe('offline');
  expect(auth().error).toBe(api.NETWORK_ERROR);
  expect(await dispatch(api.requestCode(PHONE))).toBe(false);
  expect(auth().error).toBe(api.NETWORK_ERROR);

  // Back to the real server, to reach the point where an invitation key is asked for.
  Object.assign(api.config, { socketUrl: server.url });
  await dispatch(api.requestCode(PHONE));
  await dispatch(api.registerWithName(PHONE, '1111', 'Гость'));
  lose();
  expect(await dispatch(api.redeemAndEnter('aaaa-2222'))).toBe(false);
  // The phase stays at inviteRequired, so the user can try the key again once the network is back.
  expect(auth()).toMatchObject({ phase: 'inviteRequired', error: api.NETWORK_ERROR });
});

test('by invitation only, a key lets the new user in', async () => {
  const { api, auth, dispatch, storage, Messenger } = await start({ invitations: 'entry' });
  await dispatch(api.requestCode(PHONE));
  await dispatch(api.registerWithName(PHONE, '1111', 'Гость'));
  expect(auth().phase).toBe('inviteRequired');
  // The user is registered, but the connection carries no token before a key is accepted.
  expect(Messenger.getToken()).toBeNull();

  expect(await dispatch(api.redeemAndEnter('zzzz-zzzz'))).toBe(false);
  expect(auth().error).toBe('Неверный ключ приглашения');
  // Without a connection, redeeming has to open one itself.
  Messenger.disconnect();
  server.faults.holdAnswers('redeemInviteKey');
  const accepted = dispatch(api.redeemAndEnter('aaaa-2222'));
  const arrived = { inviteKey: 'aaaa-2222' };
  // The address may change only after the request has arrived; otherwise the key would never reach
  // the server.
  await vi.waitFor(() => expect(server.received.at(-1)?.payload).toMatchObject(arrived));
  Object.assign(api.config, { socketUrl: 'http://127.0.0.1:9' });
  server.faults.clear();
  // True although the user isn't in yet: the key was accepted, and only the entry after it failed
  // for lack of a network.
  expect(await accepted).toBe(true);
  expect(auth()).toMatchObject({ phase: 'inviteRequired', error: api.NETWORK_ERROR });

  Object.assign(api.config, { socketUrl: server.url });
  // By this very user, as the server would say.
  server.faults.answerNext('redeemInviteKey', { status: false, error: 'INVITE_USED' });
  // A used key counts as success here, or the user whose first try was cut off after redeeming
  // would be locked out.
  expect(await dispatch(api.redeemAndEnter('aaaa-2222'))).toBe(true);
  await vi.waitFor(() => expect(auth().phase).toBe('authenticated'));
  // The token in the secure storage must be the one in use, so that a restart finds it.
  await vi.waitFor(() => expect(storage.get('secure:auth_jwt')).toBe(auth().jwt));
});

test('a key counts although a return to the app has just replaced the connection', async () => {
  const { api, auth, dispatch } = await start({ invitations: 'entry' });
  await dispatch(api.requestCode(PHONE));
  await dispatch(api.registerWithName(PHONE, '1111', 'Гость'));
  // Not awaited on purpose: the key has to be redeemed while the return to the app is still under
  // way.
  void dispatch(api.resumeForeground());
  expect(await dispatch(api.redeemAndEnter('aaaa-2222'))).toBe(true);
  await vi.waitFor(() => expect(auth().phase).toBe('authenticated'));
});
