module.exports = (api) => {
  const isWeb = api.caller((caller) => caller?.platform === 'web');
  if (!isWeb) return { presets: ['babel-preset-expo'] };
  return {
    presets: [['babel-preset-expo', { worklets: false, reanimated: false }]],
    // The same as the preset's own, without the texts that only a phone's animation thread reads.
    plugins: [['react-native-worklets/plugin', { omitNativeOnlyData: true }]],
  };
};
