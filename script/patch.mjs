/** Mends installed packages by patches/, each named as its package. The machine may have no `git` or `patch`. */
import { execFileSync } from 'node:child_process';
import { readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';

const FILE = /^\+\+\+ b\/(.+)$/m;
const HUNK = /^@@ -(\d+)\S* \+(\d+)\S* @@.*\n((?:[ +-].*\n)+)/gm;

const readHunk = ([, oldLine, newLine, body]) => {
  const lines = body.trimEnd().split('\n');
  const without = (sign) => lines.filter(([mark]) => mark !== sign).map((line) => line.slice(1));
  return {
    before: { at: oldLine - 1, text: without('+') },
    after: { at: newLine - 1, text: without('-') },
  };
};

const holds = (lines, { at, text }) => text.every((line, index) => lines[at + index] === line);

const mendFile = (part) => {
  const [, path] = FILE.exec(part);
  const hunks = [...part.matchAll(HUNK)].map(readHunk);
  const lines = readFileSync(path, 'utf8').split('\n');
  if (hunks.every(({ after }) => holds(lines, after))) return;
  if (!hunks.every(({ before }) => holds(lines, before))) {
    throw new Error(`The patch doesn't fit ${path}`);
  }
  // From the end, or the numbers of the lines would change on the way.
  for (const { before, after } of hunks.reverse()) {
    lines.splice(before.at, before.text.length, ...after.text);
  }
  // Not into the file itself, which copies of the project may share.
  writeFileSync(`${path}.mended`, lines.join('\n'));
  renameSync(`${path}.mended`, path);
};

const mend = (patch) => {
  const [, ...parts] = readFileSync(`patches/${patch}`, 'utf8').split(/^diff --git /m);
  parts.forEach(mendFile);
};

for (const patch of readdirSync('patches')) {
  try {
    mend(patch);
  } catch {
    // An older patch has been there before: the package comes anew.
    rmSync(`node_modules/${patch.replace(/\.patch$/, '')}`, { recursive: true, force: true });
    const quietly = ['--no-save', '--no-audit', '--no-fund', '--loglevel=error'];
    execFileSync('npm', ['install', ...quietly], { stdio: 'inherit' });
    mend(patch);
  }
}
