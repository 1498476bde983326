import { onHardwareBack, onHardwareBackBeneath } from './hardwareBack.ts';

const { listeners } = vi.hoisted(() => ({ listeners: [] as (() => boolean)[] }));
vi.mock('react-native', () => ({
  BackHandler: {
    addEventListener(_: string, listener: () => boolean) {
      listeners.push(listener);
      return { remove: () => void listeners.splice(listeners.lastIndexOf(listener), 1) };
    },
  },
}));

/** As the phone does it: the latest first, until one has taken the press. */
const press = () => listeners.findLast((listener) => listener());

test('the back key goes to the latest, then to what lies beneath all, and last to the router', () => {
  const heard: string[] = [];
  const hear = (name: string) => () => void heard.push(name);
  const endWindow = onHardwareBack(hear('window'));
  listeners.push(() => Boolean(heard.push('router')));
  const endPane = onHardwareBackBeneath(hear('pane'));
  const endMenu = onHardwareBack(hear('menu'));
  for (const end of [endMenu, endWindow, endPane]) {
    press();
    end();
  }
  press();
  expect(heard).toEqual(['menu', 'window', 'pane', 'router']);
});
