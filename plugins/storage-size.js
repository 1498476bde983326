const { withGradleProperties } = require('expo/config-plugins');

// Android gives the key-value store 6 MB, which thirty cached chats with long messages can pass.
module.exports = (config, { megabytes }) =>
  withGradleProperties(config, (gradle) => {
    const key = 'AsyncStorage_db_size_in_MB';
    gradle.modResults = gradle.modResults
      .filter((property) => property.key !== key)
      .concat({ type: 'property', key, value: String(megabytes) });
    return gradle;
  });
