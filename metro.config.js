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
  // Only builds for development and tests hold the gallery of controls.
  if (name === '@/ui/gallery/Gallery' && !context.dev && !process.env.DEV_PAGES) {
    return { type: 'empty' };
  }
  return (resolve ?? context.resolveRequest)(context, name, platform);
};

module.exports = config;
