/** Lists of a hundred names, which the original goes through for every property of every view. */
const known = new WeakMap();

export default function objectWithout(source, names) {
  if (!known.has(names)) known.set(names, new Set(names));
  const without = known.get(names);
  const rest = {};
  for (const name in source) {
    if (Object.hasOwn(source, name) && !without.has(name)) rest[name] = source[name];
  }
  return rest;
}
