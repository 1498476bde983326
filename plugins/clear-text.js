const { AndroidConfig, withAndroidManifest, withDangerousMod } = require('expo/config-plugins');
const { mkdirSync, writeFileSync } = require('node:fs');
const { join } = require('node:path');

const NAME = 'network_security_config';

const toNamed = (hosts) => `
  <domain-config cleartextTrafficPermitted="true">
    ${hosts.map((host) => `<domain includeSubdomains="false">${host}</domain>`).join('\n    ')}
  </domain-config>`;

// A build for development loads its code from a bundler, which may run anywhere.
const TO_ALL = `
  <base-config cleartextTrafficPermitted="true" />`;

const withRules = (config, hosts) =>
  withDangerousMod(config, [
    'android',
    (android) => {
      const rules = { main: toNamed(hosts), debug: TO_ALL, debugOptimized: TO_ALL };
      for (const [build, rule] of Object.entries(rules)) {
        const folder = join(android.modRequest.platformProjectRoot, `app/src/${build}/res/xml`);
        mkdirSync(folder, { recursive: true });
        const file = `<network-security-config>${rule}\n</network-security-config>\n`;
        writeFileSync(join(folder, `${NAME}.xml`), file);
      }
      return android;
    },
  ]);

// Lets the app talk to the named hosts without encryption, and to no others.
module.exports = (config, { hosts }) => {
  if (!hosts.length) return config;
  return withAndroidManifest(withRules(config, hosts), (android) => {
    const application = AndroidConfig.Manifest.getMainApplicationOrThrow(android.modResults);
    application.$['android:networkSecurityConfig'] = `@xml/${NAME}`;
    return android;
  });
};
