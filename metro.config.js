const path = require('path');

const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
const resolve = config.resolver.resolveRequest;

/** What browsers get in the place of a package's own file. */
const WEB_FILES = {
  // Lists ask React Native for switches that its browser version doesn't have.
  'react-native/src/private/featureflags/ReactNativeFeatureFlags': 'featureFlags.js',
  '../../modules/useElementLayout': 'elementLayout.js',
  '@babel/runtime/helpers/objectSpread2': 'objectSpread.js',
  '@babel/runtime/helpers/objectWithoutPropertiesLoose': 'objectWithout.js',
};

config.resolver.resolveRequest = (context, name, platform) => {
  const file = platform === 'web' && WEB_FILES[name];
  if (file) return { type: 'sourceFile', filePath: path.join(__dirname, 'src/web', file) };
  if (!process.env.DEV_PAGES && /\/dev\/\w*Gallery$/.test(name)) return { type: 'empty' };
  return (resolve ?? context.resolveRequest)(context, name, platform);
};

config.resolver.blockList = [
  config.resolver.blockList ?? [],
  // Other builds come and go there, which ends the bundler if it watches them.
  /\/\.cache\//,
  // Pages such as the gallery of controls are for development and tests.
  process.env.DEV_PAGES ? [] : /src\/routes\/dev\//,
].flat();

// Modules run when they are first used, but for those of the first chat: in a browser they would run under the
// finger that opens it, while there is time before.
const CHAT = /\/src\/(bubble|composer|conversation|media|voice)\//;
const unlessOfChat = { blockList: new Proxy({}, { has: (_, file) => CHAT.test(file) }) };

config.transformer.getTransformOptions = async (_files, { platform }) => ({
  transform: {
    experimentalImportSupport: true,
    inlineRequires: platform === 'web' ? unlessOfChat : true,
  },
});

module.exports = config;
