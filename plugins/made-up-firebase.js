const { withFinalizedMod } = require('expo/config-plugins');
const { writeFileSync } = require('node:fs');
const { join } = require('node:path');

const settings = require('./google-services.made-up.json');

// The build stops when the settings are for another package.
module.exports = (config) =>
  withFinalizedMod(config, [
    'android',
    (android) => {
      const [{ client_info: client }] = settings.client;
      client.android_client_info.package_name = android.android.package;
      const file = join(android.modRequest.platformProjectRoot, 'app/google-services.json');
      writeFileSync(file, JSON.stringify(settings, null, 2));
      return android;
    },
  ]);
