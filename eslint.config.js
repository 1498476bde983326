const expo = require('eslint-config-expo/flat');

module.exports = [
  ...expo,
  { ignores: ['dist/*', 'android/*', '.expo/*', '.cache/*'] },
  {
    files: ['**/*.{ts,tsx}'],
    rules: {
      '@typescript-eslint/no-explicit-any': 'error',
      '@typescript-eslint/consistent-type-imports': ['error', { prefer: 'type-imports' }],
    },
  },
  // The manifest is built by Node, which has the whole environment.
  { files: ['app.config.ts'], rules: { 'expo/no-dynamic-env-var': 'off' } },
];
