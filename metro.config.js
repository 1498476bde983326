const path = require('path');

const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
const resolve = config.resolver.resolveRequest;

// Lists ask React Native for switches that its browser version doesn't have.
const FLAGS = 'react-native/src/private/featureflags/ReactNativeFeatureFlags';

config.resolver.resolveRequest = (context, name, platform) => {
  if (platform === 'web' && name === FLAGS) {
    return { type: 'sourceFile', filePath: path.join(__dirname, 'src/web/featureFlags.js') };
  }
  if (!process.env.DEV_PAGES && /\/gallery\/\w*Gallery$/.test(name)) return { type: 'empty' };
  return (resolve ?? context.resolveRequest)(context, name, platform);
};

config.resolver.blockList = [
  config.resolver.blockList ?? [],
  // Other builds come and go there, which ends the bundler if it watches them.
  /\/\.cache\//,
  // Pages such as the gallery of controls are for development and tests.
  process.env.DEV_PAGES ? [] : /src\/routes\/dev\//,
].flat();

// On the phone modules run when they are first used. In a browser those of the later screens are in a script of
// their own and run when it comes, while nobody waits: the first chat opened 50 ms later otherwise.
config.transformer.getTransformOptions = async (_files, { platform }) => ({
  transform: { experimentalImportSupport: true, inlineRequires: platform !== 'web' },
});

module.exports = config;
