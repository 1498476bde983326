// jsdom has no media queries; React Native for the web asks for the colour scheme.
if (typeof window !== 'undefined') {
  window.matchMedia ??= ((media: string) => ({
    matches: false,
    media,
    addEventListener() {},
    removeEventListener() {},
    addListener() {},
    removeListener() {},
  })) as never;
}
