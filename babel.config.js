/**
 * Packages list what they offer as `export { default as View } from './View'`, and the bundler would run all of
 * it with the list. So each runs when somebody first asks for it, as other exports do.
 */
const lazyDefaults = ({ template, types }) => {
  const mark = template.statement`Object.defineProperty(exports, '__esModule', { value: true });`;
  const define = template.statement`Object.defineProperty(exports, NAME, {
    enumerable: true,
    get() {
      const file = require(FILE);
      return file.__esModule ? file.default : file;
    },
  });`;
  const isDefault = ({ local }) => local?.name === 'default';
  return {
    visitor: {
      ExportNamedDeclaration(path) {
        const { source, specifiers } = path.node;
        if (!source?.value.startsWith('.') || !specifiers.length) return;
        if (!specifiers.every(isDefault)) return;
        const names = specifiers.map(({ exported }) => types.stringLiteral(exported.name));
        path.replaceWithMultiple([mark(), ...names.map((NAME) => define({ NAME, FILE: source }))]);
      },
    },
  };
};

module.exports = (api) => {
  const isWeb = api.caller((caller) => caller?.platform === 'web');
  if (!isWeb) return { presets: ['babel-preset-expo'] };
  return {
    presets: [['babel-preset-expo', { worklets: false, reanimated: false }]],
    plugins: [
      // The same as the preset's own, without the texts that only a phone's animation thread reads.
      ['react-native-worklets/plugin', { omitNativeOnlyData: true }],
      lazyDefaults,
    ],
  };
};
