const { CodeGenerator, withMainActivity } = require('expo/config-plugins');

const FORGET = `
    // Android restores the app with the link or push that once started it, however old it is.
    val isFromHistory = (intent.flags and android.content.Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY) != 0
    if (savedInstanceState != null || isFromHistory) {
      setIntent(android.content.Intent(android.content.Intent.ACTION_MAIN))
    }`;

const TAKE_OVER = `
  // What is tapped while the app is being restored is read from here once it runs.
  override fun onNewIntent(intent: android.content.Intent) {
    setIntent(intent)
    super.onNewIntent(intent)
  }`;

const insertAfter = (src, tag, anchor, newSrc) =>
  CodeGenerator.mergeContents({ src, tag, anchor, newSrc, offset: 1, comment: '//' }).contents;

// The app asks its activity which link or push has opened it.
module.exports = (config) =>
  withMainActivity(config, (android) => {
    const { modResults } = android;
    const forgetting = insertAfter(modResults.contents, 'forget', /fun onCreate\(/, FORGET);
    modResults.contents = insertAfter(forgetting, 'take-over', /^class MainActivity/, TAKE_OVER);
    return android;
  });
