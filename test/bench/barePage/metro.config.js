const { join } = require('node:path');

const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(join(__dirname, '../../..'));

// Another page of the same project, built as the framework does it by itself.
config.resolver.resolveRequest = (context, name, platform) =>
  name === './index.ts'
    ? { type: 'sourceFile', filePath: join(__dirname, 'index.tsx') }
    : context.resolveRequest(context, name, platform);
config.resolver.blockList = [config.resolver.blockList ?? [], /\/\.cache\//].flat();

module.exports = config;
