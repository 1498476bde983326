// @vitest-environment jsdom
import { createServer, connect as dial, type AddressInfo, type Server } from 'node:net';
import { inspect } from 'node:util';

import { Server as SocketServer } from 'socket.io';

import { config } from './config';
import { MessengerClient } from './messenger';
import { trialPause } from './requestsUnderWay';
import { startServer, type LocalServer } from '../../server/start';
import { aMoment } from '../../test/aMoment';

/**
 * Changes the shared config object in place. Some tests do so when the client exists already, so
 * the address has to be read on connecting, not on construction.
 */
const useServer = (socketUrl: string) => Object.assign(config, { socketUrl });

/**
 * The cast holds for servers that listen on a TCP port; for a pipe, address() would be a string.
 */
const portOf = (server: Server) => (server.address() as AddressInfo).port;

/** Later than the promises before the socket, earlier than anything from the network. */
const untilSocketMade = () => new Promise(setImmediate);

let client: MessengerClient;
beforeEach(() => {
  client = new MessengerClient();
});
// A client goes on trying to connect until it is logged out, and would otherwise reach into the
// next test.
afterEach(() => client.logout());

describe('with the local server', () => {
  let server: LocalServer;
  beforeAll(async () => {
    server = await startServer({ quiet: true });
    useServer(server.url);
  });
  afterEach(() => {
    server.faults.clear();
    // Whatever the server complained of fails the test during which it happened.
    expect(server.complaints).toEqual([]);
  });
  afterAll(() => server.close());

  /** Collects whom the server lets in. */
  const listenForStarts = () => {
    // The listener goes on filling this array after it was returned, so tests wait for its content
    // with vi.waitFor.
    const started: unknown[] = [];
    client.on('message', (event) => {
      const { type, data } = event as { type: string; data: { userId: number } };
      if (type === 'start') started.push(data.userId);
    });
    return started;
  };

  test('signs in over an anonymous connection', async () => {
    const started = listenForStarts();
    await client.connectAnonymous();
    const phone = '+70000000001';
    await client.emit('auth', { type: 'checkPhone4', data: { phone, extended: true } });
    const code = { phone, code: '1111', mode: 'SMS' };
    const reply = await client.emit('auth', { type: 'ackPhone2', data: code });
    // Connected, but without a token: null here doesn't mean that there is no connection.
    expect(client.getConnectedToken()).toBeNull();

    const { jwt } = reply as { jwt: string };
    await client.authenticated(jwt);
    expect(client.getConnectedToken()).toBe(jwt);
    // The start event comes as a message of its own, maybe after authenticated has resolved.
    await vi.waitFor(() => expect(started).toEqual([1]));
  });

  test('comes back after a cut, with the renewed token and all listeners', async () => {
    const started = listenForStarts();
    const [token, renewed] = [server.tokenFor(1), server.tokenFor(2)];
    const opened: unknown[] = [];
    client.on('connect', () => opened.push(client.getConnectedToken()));
    const closed: unknown[] = [];
    client.on('disconnect', (...details) => closed.push(client.getConnectedToken(), details));

    await client.authenticated(token);
    // The open connection stays as it is; the new token counts from the next one. That is why the
    // server lets in user 1 first and user 2 after the cut.
    client.updateToken(renewed);
    server.faults.cut();
    await vi.waitFor(() => expect(started).toEqual([1, 2]));
    expect(opened).toEqual([token, renewed]);
    // One disconnect pushes two entries: the connected token, already null when listeners are
    // told, and the details they were given.
    expect(closed).toHaveLength(2);
    expect(closed[0]).toBeNull();
    // By default inspect stops after two levels and would hide a token that lies deeper in the
    // details.
    expect(inspect(closed, { depth: 20 })).not.toContain(token);
  });

  test('a request fails when no answer comes in time, or at once without a connection', async () => {
    await expect(client.emit('auth', {})).rejects.toThrow('Messenger: socket not connected');
    await client.connectAnonymous();
    server.faults.dropAnswers('getPhoneLimits');
    const request = { type: 'getPhoneLimits', data: { phone: '+70000000001' } };
    // The third argument is the time allowed for the answer, here 50 ms.
    await expect(client.emit('auth', request, 50)).rejects.toThrow('timed out');
  });

  test('a replaced connection settles as its successor does, and is heard as a reconnect', async () => {
    const heard: string[] = [];
    for (const event of ['connect', 'disconnect']) client.on(event, () => heard.push(event));
    const token = server.tokenFor(1);
    await client.authenticated(token);
    const first = client.connectAnonymous();
    // Lets the anonymous connection get as far as its socket. The one that follows is replaced
    // sooner, before it has any, so both stages of a replacement are covered.
    await untilSocketMade();
    await Promise.all([
      first,
      client.authenticated('replaced at once'),
      client.authenticated(token),
    ]);
    expect(client.getConnectedToken()).toBe(token);
    // Listeners hear of the lost connection once and of the last one once; the two that were
    // replaced on the way stay unheard.
    expect(heard).toEqual(['connect', 'disconnect', 'connect']);
  });

  // The breaks are functions because this table is built before beforeAll has started the server.
  describe.each([
    ['a cut', () => server.faults.cut()],
    ['a return from the background', () => client.authenticated(server.tokenFor(1))],
  ])('%s', (_, breakConnection) => {
    // The last argument of emit marks a request as a read, which may be repeated on a new
    // connection.
    const ask = (type: string, isRead: boolean, fields = {}) =>
      client.emit('message', { type, ...fields }, 5000, isRead);
    const received = (type: string) => server.received.filter((each) => each.type === type).length;

    beforeEach(async () => {
      server.received.length = 0;
      await client.authenticated(server.tokenFor(1));
      // Socket.IO waits about a second by default before it reconnects; 10 ms keep the test short.
      client.socket!.io.reconnectionDelay(10);
    });

    test('reads go out again, once for all who ask', async () => {
      server.faults.holdAnswers('getUnread');
      // Asks the same again on the new connection, while the first question still waits. The array
      // is declared below, but the listener runs only later.
      client.on('connect', () => answers.push(ask('getUnread', true)));
      const answers = [ask('getUnread', true)];
      await vi.waitFor(() => expect(received('getUnread')).toBe(1));
      void breakConnection();
      // One from before the break and one after it: the repeated question and the new one share a
      // single request.
      await vi.waitFor(() => expect(received('getUnread')).toBe(2));
      server.faults.releaseAnswers('getUnread');
      const [first, second] = await Promise.all(answers);
      expect(first).toMatchObject({ total: expect.any(Number) });
      // The very same object, not just an equal one: both askers hang on one answer.
      expect(second).toBe(first);
      expect(received('getUnread')).toBe(2);
    });

    test('everything else fails at once and isn’t done twice', async () => {
      server.faults.holdAnswers('blockUser');
      const asked = ask('blockUser', false, { userId: 2 });
      await vi.waitFor(() => expect(received('blockUser')).toBe(1));
      void breakConnection();
      // The client can't know whether the server has carried out the request before the break, so
      // it reports a failure instead of repeating it.
      await expect(asked).rejects.toThrow('connection lost');
      await vi.waitFor(() => expect(client.isConnected()).toBe(true));
      expect(received('blockUser')).toBe(1);
    });
  });

  test('what is larger than the server takes is refused, and the line holds', async () => {
    await client.authenticated(server.tokenFor(1));
    const { socket } = client;
    const lost = vi.fn();
    client.on('disconnect', lost);
    // The letter takes two bytes in UTF-8, so the text alone makes 1,000,000 bytes, though its
    // length is 500,000. A limit checked against the length would let it through.
    const message = { to: 2, localId: 'large', text: 'ы'.repeat(500_000) };
    expect(await client.emit('message', { type: 'message', message })).toEqual({ status: false });
    // A send has no answer that could show a refusal. The question after it stands in for one: its
    // answer proves that the line still works.
    client.send('message', { type: 'saveDraft', chatId: 2, chatType: 'user', ...message });
    await client.emit('message', { type: 'getDrafts' }, 5000, true);
    // The same socket as before, so there was no quick reconnect that the answer above would have
    // hidden.
    expect(client.socket).toBe(socket);
    expect(lost).not.toHaveBeenCalled();
  });

  test('what was wanted without a connection goes out with the next one, in order', async () => {
    await client.authenticated(server.tokenFor(1));
    server.received.length = 0;
    // Closes the transport underneath the client, as a lost network would, and not by a logout,
    // which would end the wait for a new connection.
    client.socket!.io.engine.close();
    expect(client.isConnected()).toBe(false);
    const ref = { chatId: 2, chatType: 'user' };
    client.send('message', { type: 'subscribeRoom', ...ref });
    // Waits for the next connection, unlike a request made before any connection was asked for,
    // which fails at once.
    const asked = client.emit('message', { type: 'blockUser', userId: 2 });
    client.send('message', { type: 'readChat', ...ref });
    void client.authenticated(server.tokenFor(1));
    expect(await asked).toEqual({ status: true });
    // Requests with and without an answer share one order; sending either kind ahead would change
    // it.
    const types = ['subscribeRoom', 'blockUser', 'readChat'];
    await vi.waitFor(() => expect(server.received.map(({ type }) => type)).toEqual(types));
  });

  test('a logout ends the wait for a connection, whether its socket exists yet or not', async () => {
    const opened = vi.fn();
    client.on('connect', opened);

    const early = client.authenticated('early');
    client.logout();
    await expect(early).rejects.toThrow('disconnected');
    // Gives a socket that was still to come the time to appear; the logout must have prevented it.
    await untilSocketMade();
    expect(client.socket).toBeNull();

    const late = client.authenticated('late');
    await untilSocketMade();
    client.logout();
    await expect(late).rejects.toThrow('disconnected');

    // An attempt that survived a logout would have opened by now.
    await aMoment(100);
    expect(opened).not.toHaveBeenCalled();
    expect(client.getToken()).toBeNull();
  });
});

/** The local server never turns a client away, so a bare one does it here. */
test('a refused client tries again, and so does one that the server disconnected', async () => {
  let refusals = 1;
  const server = new SocketServer(0);
  const messenger = server.of('/messenger').use((_socket, next) => {
    // The first client is refused, as 1 > 0; from then on the count is 0 or less and next gets
    // undefined, which lets the client in.
    next(refusals-- > 0 ? new Error('busy') : undefined);
  });
  useServer(`http://localhost:${portOf(server.httpServer as Server)}`);

  // The promise reports the first refusal, but the attempts go on: the token is connected soon
  // after without another call.
  await expect(client.authenticated('token')).rejects.toThrow('busy');
  await vi.waitFor(() => expect(client.getConnectedToken()).toBe('token'));
  // Socket.IO's client doesn't reconnect by itself when the server disconnects it, nor after a
  // refusal by middleware, so MessengerClient has to do both.
  messenger.disconnectSockets();
  await vi.waitFor(() => expect(client.isConnected()).toBe(false));
  await vi.waitFor(() => expect(client.isConnected()).toBe(true));
  await server.close();
});

test('a request that breaks the line every time keeps none of the others from their answers', async () => {
  // A copy, since trialPause is shared by the whole module and is put back at the end.
  const pauses = { ...trialPause };
  Object.assign(trialPause, { firstMs: 200 });
  const server = new SocketServer(0);
  let breaks = 0;
  server.of('/messenger').on('connection', (socket) => {
    socket.on('message', ({ type }: { type: string }, answer: (reply: unknown) => void) => {
      // Answers take a moment, so the line breaks under those that came with it.
      if (type !== 'poison') return setTimeout(() => answer(type), 20);
      breaks += 1;
      // Closes the connection underneath, so that for the client the line breaks; a disconnect of
      // the socket would be a message from the server.
      socket.conn.close();
    });
  });
  useServer(`http://localhost:${portOf(server.httpServer as Server)}`);
  await client.authenticated('token');
  client.socket!.io.reconnectionDelay(1).reconnectionDelayMax(5);
  const ask = (type: string, isRead = true) => client.emit('message', { type }, 5000, isRead);
  const poison = ask('poison');
  // The request stays open until the logout. If a check fails before that, its rejection still has
  // a handler and doesn't show up as a second error.
  poison.catch(() => undefined);
  const others = ['one', 'two', 'three'];
  // The server answers with the type it was sent, so each question has to get its own answer.
  expect(await Promise.all(others.map((type) => ask(type)))).toEqual(others);

  await vi.waitFor(() => expect(breaks).toBe(3));
  await vi.waitFor(() => expect(client.isConnected()).toBe(true));
  // These aren't reads and would fail with a break. One after another they take some 60 ms, 20 for
  // each answer, less than the 200 ms set above, and the poison stays away meanwhile.
  for (let i = 0; i < 3; i++) expect(await ask('change', false)).toBe('change');
  expect(breaks).toBe(3);
  // The poison isn't given up: after its pauses it is tried again, and breaks the line each time.
  await vi.waitFor(() => expect(breaks).toBe(5));
  client.logout();
  await expect(poison).rejects.toThrow('disconnected');
  Object.assign(trialPause, pauses);
  await server.close();
});

test('questions of a kind that was answered before bear more breaks, but not any number', async () => {
  const server = new SocketServer(0);
  let breaks = 0;
  let cuts = 0;
  let [open, mostOpen] = [0, 0];
  server.of('/messenger').on('connection', (socket) => {
    // Questions that a broken line left unanswered are never counted down, so each connection
    // starts from zero.
    open = 0;
    socket.on('message', ({ chatId }: { chatId: number }, answer: (reply: unknown) => void) => {
      mostOpen = Math.max(mostOpen, ++open);
      if (chatId === 13) breaks += 1;
      // For chat 13 the count of cuts isn't touched, as || stops at the first true; the cuts are
      // spent on other questions alone.
      if (chatId === 13 || cuts-- > 0) return socket.conn.close();
      setTimeout(() => {
        open -= 1;
        answer(chatId);
      }, 20);
    });
  });
  useServer(`http://localhost:${portOf(server.httpServer as Server)}`);
  await client.authenticated('token');
  client.socket!.io.reconnectionDelay(1).reconnectionDelayMax(5);
  const ask = (chatId: number) => client.emit('message', { type: 'getChat', chatId }, 5000, true);
  // Gets one answer for this type, so that the questions below are of a kind known to work.
  await ask(1);

  cuts = 3;
  expect(await Promise.all([2, 3, 4].map(ask))).toEqual([2, 3, 4]);
  // All three were with the server at the same time, so the breaks didn't make the client ask them
  // one by one.
  expect(mostOpen).toBe(3);

  const poison = ask(13);
  poison.catch(() => undefined);
  expect(await Promise.all([5, 6, 7].map(ask))).toEqual([5, 6, 7]);
  // By now the poison has been set apart: the questions for chats 8 and 9 are answered without one
  // more break.
  const breaksBefore = breaks;
  for (const chatId of [8, 9]) expect(await ask(chatId)).toBe(chatId);
  expect(breaks).toBe(breaksBefore);
  client.logout();
  await expect(poison).rejects.toThrow('disconnected');
  await server.close();
});

describe('where WebSockets are refused', () => {
  let server: SocketServer;
  let network: Server;

  beforeAll(async () => {
    server = new SocketServer(0);
    server.of('/messenger');
    const port = portOf(server.httpServer as Server);
    // Stands between client and server: it looks at the start of each connection, drops those that
    // ask for a WebSocket and passes the others on.
    network = createServer((socket) => {
      // A socket that emits an error without a listener would bring down the whole test process.
      socket.on('error', () => undefined);
      socket.once('data', (head) => {
        // The m flag lets ^ match at the start of any header line, and i covers the spelling of
        // the header.
        const isWebSocket = /^upgrade: websocket/im.test(head.toString());
        if (isWebSocket) return socket.destroy();
        const onward = dial(port);
        onward.on('error', () => undefined);
        // This chunk was taken by the listener already, so pipe won't carry it; it has to go ahead
        // by hand.
        onward.write(head);
        socket.pipe(onward).pipe(socket);
      });
    });
    await new Promise<void>((resolve) => network.listen(0, resolve));
    useServer(`http://localhost:${portOf(network)}`);
  });
  afterAll(async () => {
    network.close();
    await server.close();
  });

  // A function, since the transport may change during a connection and the socket with every new
  // one.
  const transport = () => client.socket?.io.engine.transport.name;

  test('polling takes over at once', async () => {
    await client.connectAnonymous();
    expect(transport()).toBe('polling');
  });
});

test('where WebSockets are swallowed, polling has the next try and is remembered', async () => {
  const server = await startServer({ quiet: true });
  useServer(server.url);
  const transport = () => client.socket?.io.engine.transport.name;
  server.faults.swallowsWebSockets = true;

  // Only setTimeout is faked: setImmediate and the network go on in real time, and the connection
  // needs both.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const opened = vi.fn();
  const first = client.connectAnonymous().then(opened);
  await vi.advanceTimersByTimeAsync(3000);
  // A press on a button meanwhile begins nothing anew.
  const { socket } = client;
  // Joins the attempt under way. A new one would replace the socket, which is compared below.
  const pressed = client.connectAnonymous();
  await vi.advanceTimersByTimeAsync(2000);
  // Five seconds in, nothing is open yet: a swallowed request brings no error, so only a timer can
  // end the wait.
  expect(opened).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(2000);
  // The fallback has begun by now and finishes over the real network, with real timers.
  vi.useRealTimers();
  await Promise.all([first, pressed]);
  expect(client.socket).toBe(socket);
  expect(transport()).toBe('polling');

  await client.authenticated(server.tokenFor(1));
  // WebSockets are still swallowed, but this connection starts with polling and doesn't wait for
  // them again.
  expect(transport()).toBe('polling');
  server.faults.clear();
  await client.authenticated(server.tokenFor(1));
  // The connection may open with polling and change over afterwards, hence the wait.
  await vi.waitFor(() => expect(transport()).toBe('websocket'));
  await client.authenticated(server.tokenFor(1));
  // No wait this time: the success is remembered as well, and the next connection has a WebSocket
  // from the start.
  expect(transport()).toBe('websocket');
  client.logout();
  await server.close();
});
