/*
 * Runs the import checker as a real process over small throwaway source trees and compares its
 * whole report and exit code. Each test hands a map of paths to source texts to one helper, which
 * writes them to a temporary folder, starts the script there and gives back what it printed. The
 * first tree holds circles and forbidden directions and must end with code 1; the second holds
 * look-alikes that are allowed and must end with code 0.
 */
import { spawnSync } from 'node:child_process';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join, resolve } from 'node:path';

const check = (files: Record<string, string>) => {
  const root = mkdtempSync(join(tmpdir(), 'imports-'));
  try {
    for (const [path, text] of Object.entries(files)) {
      mkdirSync(dirname(join(root, path)), { recursive: true });
      writeFileSync(join(root, path), text);
    }
    // Both paths are resolved against the folder the tests run in, while cwd puts the child into
    // the temporary tree. The script thus has to look for sources in its own working folder.
    const tsx = resolve('node_modules/.bin/tsx');
    const run = spawnSync(tsx, [resolve('script/imports.ts')], { cwd: root, encoding: 'utf8' });
    // Output and errors are joined, so a crash of the script shows up in the compared lines.
    return { code: run.status, lines: (run.stdout + run.stderr).trim().split('\n') };
  } finally {
    rmSync(root, { recursive: true });
  }
};

test('circles and imports upwards are named', () => {
  const { code, lines } = check({
    'src/chats/list.ts': `import { row } from './row';`,
    'src/chats/row.tsx': `import React from 'react'; export * from '@/people';`,
    'src/people/index.ts': `import { type User, name } from '../chats/list';`,
    'src/platform/clock.ts': ``,
    'src/platform/clock.web.ts': `import { tick } from './tick';`,
    'src/platform/tick.ts': `const clock = () => import('./clock');`,
    'src/ui/Text.tsx': `import '@/chats/list'; import '@/store/size';`,
    'src/store/size.ts': `import { Text } from '@/ui/Text';`,
    'server/a.ts': `import './b.js';`,
    'server/b.ts': `import './a';`,
  });
  // The clock circle exists only because clock.web.ts counts as clock and a dynamic import counts
  // as an import: clock.ts itself is empty. Likewise ./b.js leads to b.ts.
  expect(lines).toEqual([
    'In a circle: server/a → server/b → server/a',
    'In a circle: src/chats/list → src/chats/row → src/people/index → src/chats/list',
    'In a circle: src/platform/clock → src/platform/tick → src/platform/clock',
    'In a circle: src/store/size → src/ui/Text → src/store/size',
    'Upwards: src/store/size → src/ui/Text (store may not import ui)',
    'Upwards: src/ui/Text → src/chats/list (ui may not import the features)',
  ]);
  expect(code).toBe(1);
});

test('types, joints and tests may reach upwards', () => {
  const { code, lines } = check({
    'src/routes/index.tsx': `import '@/shell/Tabs';`,
    'src/shell/Tabs.tsx': `import '@/chats/slice'; import icon from './icon.png';`,
    'src/chats/slice.ts': `import '@/people/slice'; import '@/lib/log';`,
    'src/people/slice.ts': `import type { Chat } from '@/chats/slice';`,
    'src/store/rootReducer.ts': `import '@/chats/slice';`,
    'src/store/types.ts': `export type { Root } from './rootReducer'; import { type Chat } from '@/chats/slice';`,
    'src/lib/log.ts': ``,
    'src/lib/log.test.ts': `import './log'; import '@/shell/Tabs';`,
    'server/start.ts': `import '@/lib/log';`,
  });
  // The type-only imports in people/slice.ts and store/types.ts would otherwise close a circle or
  // point upwards. The test file is among the nine.
  expect(lines).toEqual(['Imports: 9 files, no circles, none upwards.']);
  expect(code).toBe(0);
});
