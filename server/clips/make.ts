/** Makes the clips anew, after a change to the studio: npx tsx server/clips/make.ts */
import { execFileSync } from 'node:child_process';
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

import { chromium } from 'playwright-core';

import { drawPhoto, drawPortrait } from '../pictures';

const CLIPS = [
  { name: 'snow', movement: 'snowfall', sound: 'wind', width: 640, height: 480, seconds: 6 },
  { name: 'tent', movement: 'sparks', sound: 'campfire', width: 640, height: 480, seconds: 6 },
  { name: 'fireworks', movement: 'bursts', sound: 'bangs', width: 360, height: 640, seconds: 5 },
  { name: 'lesha', movement: 'speaking', sound: 'lowTalk', width: 400, height: 400, seconds: 7 },
  {
    name: 'cat-on-sill',
    movement: 'breathing',
    sound: 'purr',
    width: 400,
    height: 400,
    seconds: 5,
  },
  { name: 'low-voice', sound: 'lowTalk', seconds: 9 },
  { name: 'high-voice', sound: 'highTalk', seconds: 5 },
];

const ORIGIN = 'https://clips.test';
const LESHA = 'person:6';

const pictureOf = ({ name, width = 0, height = 0 }: (typeof CLIPS)[number]) =>
  name === 'lesha' ? drawPortrait(LESHA, width) : drawPhoto(name, width, height);

const run = async () => {
  const executablePath = execFileSync('script/chromium', { encoding: 'utf8' }).trim();
  const browser = await chromium.launch({ executablePath });
  const page = await browser.newPage();
  const studio = readFileSync(join(__dirname, 'studio.html'), 'utf8');
  await page.route(`${ORIGIN}/`, (route) =>
    route.fulfill({ contentType: 'text/html', body: studio }),
  );
  await page.route(`${ORIGIN}/mediabunny.mjs`, (route) =>
    route.fulfill({ path: 'node_modules/mediabunny/dist/bundles/mediabunny.mjs' }),
  );
  page.on('pageerror', (error) => console.error(error));
  await page.goto(ORIGIN);

  const facts: Record<string, object> = {};
  for (const clip of CLIPS) {
    const { name, movement, width, height, seconds } = clip;
    const picture = movement && `data:image/png;base64,${pictureOf(clip).toString('base64')}`;
    const call = `make(${JSON.stringify({ ...clip, picture })})`;
    const { bytes, waveform } = await page.evaluate<{ bytes: number[]; waveform: number[] }>(call);
    const file = `${name}.${movement ? 'mp4' : 'm4a'}`;
    writeFileSync(join(__dirname, file), Buffer.from(bytes));
    facts[name] = {
      file,
      durationMs: seconds * 1000,
      ...(movement ? { width, height } : { waveform }),
    };
    console.log(file, bytes.length);
  }
  writeFileSync(join(__dirname, 'clips.json'), JSON.stringify(facts, null, 2));
  await browser.close();
};

void run();
