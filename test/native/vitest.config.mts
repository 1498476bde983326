import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: { globals: true, include: ['test/native/*.test.ts'], hookTimeout: 180_000 },
});
