const { AndroidConfig, withAndroidManifest } = require('expo/config-plugins');

const SERVICES = [
  'expo.modules.notifications.service.ExpoFirebaseMessagingService',
  // It would ring before anybody has looked whom the call is for.
  'expo.modules.callkittelecom.services.ExpoCallKitTelecomMessagingService',
];

// Three packages bring a service for pushes. With all of them, a push would show up several times.
module.exports = (config) =>
  withAndroidManifest(config, (android) => {
    const { manifest } = AndroidConfig.Manifest.ensureToolsAvailable(android.modResults);
    const [application] = manifest.application;
    const others = (application.service ?? []).filter(
      ({ $ }) => !SERVICES.includes($['android:name']),
    );
    const removed = SERVICES.map((name) => ({
      $: { 'android:name': name, 'tools:node': 'remove' },
    }));
    application.service = [...others, ...removed];
    return android;
  });
