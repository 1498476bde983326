/** Adds icons to the second icon set: `node script/ionicons.mjs NAME ...`. The package has 1,300, of which the app shows few. */
import { readFileSync, writeFileSync } from 'node:fs';

import subsetFont from 'subset-font';

const PACKAGE = 'node_modules/@expo/vector-icons/build/vendor/react-native-vector-icons';
const OWN = 'src/ui/controls/ionicons';

const glyphs = JSON.parse(readFileSync(`${PACKAGE}/glyphmaps/Ionicons.json`, 'utf8'));
const names = new Set([
  ...Object.keys(JSON.parse(readFileSync(`${OWN}.json`, 'utf8'))),
  ...process.argv.slice(2),
]);
const own = Object.fromEntries([...names].sort().map((name) => [name, glyphs[name]]));
const text = String.fromCodePoint(...Object.values(own));

writeFileSync(`${OWN}.json`, `${JSON.stringify(own, null, 2)}\n`);
writeFileSync(`${OWN}.ttf`, await subsetFont(readFileSync(`${PACKAGE}/Fonts/Ionicons.ttf`), text));
