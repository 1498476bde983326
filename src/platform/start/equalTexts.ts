type Rules = [locales?: Intl.LocalesArgument, options?: Intl.CollatorOptions];

const { localeCompare } = String.prototype;

/**
 * The router compares names of routes by the rules of the alphabet, nearly always with themselves. At the start
 * of an app those rules aren't loaded yet, and equal texts don't need them.
 */
// eslint-disable-next-line no-extend-native -- What it answers stays the same.
String.prototype.localeCompare = function (other: string, ...rules: Rules) {
  return String(this) === other ? 0 : localeCompare.call(this, other, ...rules);
};
