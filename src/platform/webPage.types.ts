export interface WebPageProps {
  url: string;
  /** Runs in the page once it has loaded, and talks through `window.ReactNativeWebView.postMessage`. */
  script: string;
  onMessage(text: string): void;
  /** The page didn't load: nobody answered, or the answer was an HTTP error. */
  onError(kind: 'load' | 'http'): void;
}
