const expo = require('eslint-config-expo/flat');

module.exports = [
  ...expo,
  { ignores: ['dist/*', 'android/*', '.expo/*', '.cache/*'] },
  {
    files: ['**/*.{ts,tsx}'],
    rules: {
      '@typescript-eslint/no-explicit-any': 'error',
      '@typescript-eslint/consistent-type-imports': ['error', { prefer: 'type-imports' }],
      'import/order': [
        'error',
        {
          groups: ['builtin', 'external', 'internal', ['parent', 'sibling', 'index']],
          pathGroups: [{ pattern: '@/**', group: 'internal' }],
          'newlines-between': 'always',
          alphabetize: { order: 'asc', caseInsensitive: true },
        },
      ],
    },
  },
  {
    // Node and browsers have these, the phone's engine may not: no test here would show the crash.
    files: ['src/**/*.{ts,tsx}'],
    rules: {
      'no-restricted-properties': [
        'error',
        ...['toSorted', 'toSpliced', 'toReversed'].map((property) => ({ property })),
        { object: 'Intl', property: 'Segmenter' },
        { object: 'Object', property: 'groupBy' },
        { object: 'Promise', property: 'withResolvers' },
      ],
    },
  },
  {
    files: ['src/**/*.{ts,tsx}'],
    ignores: ['src/platform/**'],
    rules: {
      'no-restricted-imports': [
        'error',
        {
          name: 'react-native',
          importNames: ['Pressable'],
          message: 'Take the one of `@/platform/Pressable`, whose `hitSlop` browsers know, too.',
        },
        {
          name: 'react-native',
          importNames: ['Dimensions', 'useWindowDimensions'],
          message: 'Take `@/platform/windowSize`: on some phones they leave out the system bars.',
        },
      ],
    },
  },
  // The manifest is built by Node, which has the whole environment.
  { files: ['app.config.ts'], rules: { 'expo/no-dynamic-env-var': 'off' } },
];
