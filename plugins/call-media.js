const { CodeGenerator, withMainApplication } = require('expo/config-plugins');

// The media package of calls wants to be set up before React Native starts.
module.exports = (config) =>
  withMainApplication(config, (android) => {
    const { modResults } = android;
    modResults.contents = CodeGenerator.mergeContents({
      src: modResults.contents,
      tag: 'call-media',
      anchor: /loadReactNative\(this\)/,
      newSrc: '    com.livekit.reactnative.LiveKitReactNative.setup(this)',
      offset: 0,
      comment: '//',
    }).contents;
    return android;
  });
