import { createPressGate } from '@/ui/longPress';

it('ignores a tap until 700 ms after a long press', () => {
  const gate = createPressGate();
  expect(gate.shouldFirePress(0)).toBe(true);
  gate.markLongPress(1000);
  expect([1000, 1699, 1700].map(gate.shouldFirePress)).toEqual([false, false, true]);
});
