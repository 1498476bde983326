import { createServer, connect as dial, type AddressInfo, type Server } from 'node:net';
import { inspect } from 'node:util';

import { Server as SocketServer } from 'socket.io';

import { config } from './config';
import { MessengerClient } from './messenger';
import { startServer, type LocalServer } from '../../server/start';

const useServer = (socketUrl: string) => Object.assign(config, { socketUrl });

const portOf = (server: Server) => (server.address() as AddressInfo).port;

/** Later than the promises before the socket, earlier than anything from the network. */
const untilSocketMade = () => new Promise(setImmediate);

let client: MessengerClient;
beforeEach(() => {
  client = new MessengerClient();
});
afterEach(() => client.logout());

describe('with the local server', () => {
  let server: LocalServer;
  beforeAll(async () => {
    server = await startServer({ quiet: true });
    useServer(server.url);
  });
  afterEach(() => {
    server.faults.clear();
    expect(server.complaints).toEqual([]);
  });
  afterAll(() => server.close());

  /** Collects whom the server lets in. */
  const listenForStarts = () => {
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
    expect(client.getConnectedToken()).toBeNull();

    const { jwt } = reply as { jwt: string };
    await client.authenticated(jwt);
    expect(client.getConnectedToken()).toBe(jwt);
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
    client.updateToken(renewed);
    server.faults.cut();
    await vi.waitFor(() => expect(started).toEqual([1, 2]), 3000);
    expect(opened).toEqual([token, renewed]);
    expect(closed).toHaveLength(2);
    expect(closed[0]).toBeNull();
    expect(inspect(closed, { depth: 20 })).not.toContain(token);
  });

  test('a request fails when no answer comes in time, or at once without a connection', async () => {
    await expect(client.emit('auth', {})).rejects.toThrow('Messenger: socket not connected');
    await client.connectAnonymous();
    server.faults.dropAnswers('getPhoneLimits');
    const request = { type: 'getPhoneLimits', data: { phone: '+70000000001' } };
    await expect(client.emit('auth', request, 50)).rejects.toThrow('timed out');
  });

  test('a replaced connection settles as its successor does', async () => {
    const disconnected = vi.fn();
    client.on('disconnect', disconnected);
    const token = server.tokenFor(1);
    await client.authenticated(token);
    const first = client.connectAnonymous();
    await untilSocketMade();
    const second = client.connectAnonymous();
    await Promise.all([first, second, client.authenticated(token)]);
    expect(client.getConnectedToken()).toBe(token);
    expect(disconnected).not.toHaveBeenCalled();
  });

  test('a logout ends the wait for a connection, whether its socket exists yet or not', async () => {
    const opened = vi.fn();
    client.on('connect', opened);

    const early = client.authenticated('early');
    client.logout();
    await expect(early).rejects.toThrow('disconnected');
    await untilSocketMade();
    expect(client.socket).toBeNull();

    const late = client.authenticated('late');
    await untilSocketMade();
    client.logout();
    await expect(late).rejects.toThrow('disconnected');

    await new Promise((resolve) => setTimeout(resolve, 100));
    expect(opened).not.toHaveBeenCalled();
    expect(client.getToken()).toBeNull();
  });
});

/** The local server never turns a client away, so a bare one does it here. */
test('a refused client tries again, and so does one that the server disconnected', async () => {
  let refusals = 1;
  const server = new SocketServer(0);
  const messenger = server.of('/messenger').use((_socket, next) => {
    next(refusals-- > 0 ? new Error('busy') : undefined);
  });
  useServer(`http://localhost:${portOf(server.httpServer as Server)}`);

  await expect(client.authenticated('token')).rejects.toThrow('busy');
  await vi.waitFor(() => expect(client.getConnectedToken()).toBe('token'), 3000);
  messenger.disconnectSockets();
  await vi.waitFor(() => expect(client.isConnected()).toBe(false));
  await vi.waitFor(() => expect(client.isConnected()).toBe(true), 3000);
  await server.close();
});

describe('where WebSockets are blocked', () => {
  let webSockets: 'open' | 'refused' | 'swallowed';
  let server: SocketServer;
  let network: Server;

  beforeAll(async () => {
    server = new SocketServer(0);
    server.of('/messenger');
    const port = portOf(server.httpServer as Server);
    network = createServer((socket) => {
      socket.on('error', () => undefined);
      socket.once('data', (head) => {
        const isWebSocket = /^upgrade: websocket/im.test(head.toString());
        if (isWebSocket && webSockets === 'refused') return socket.destroy();
        if (isWebSocket && webSockets === 'swallowed') return;
        const onward = dial(port);
        onward.on('error', () => undefined);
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

  const transport = () => client.socket?.io.engine.transport.name;

  test('polling takes over at once when they are refused', async () => {
    webSockets = 'refused';
    await client.connectAnonymous();
    expect(transport()).toBe('polling');
  });

  test('polling takes over at the next try when they are swallowed', async () => {
    webSockets = 'open';
    await client.connectAnonymous();
    expect(transport()).toBe('websocket');

    webSockets = 'swallowed';
    const { io } = client.socket!;
    // The library waits twenty seconds for a connection; a test can't.
    io.timeout(100);
    io.reconnectionDelay(10);
    io.engine.close();
    await vi.waitFor(() => expect(client.isConnected()).toBe(false));
    await vi.waitFor(() => expect(client.isConnected()).toBe(true), 3000);
    expect(transport()).toBe('polling');
  });
});
