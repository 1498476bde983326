const PREFIX = 'secure:';

/** A browser has no key storage: this one keeps secrets in the clear, for development and tests only. */
export const secureStore = {
  get: async (key: string) => localStorage.getItem(PREFIX + key),
  set: async (key: string, value: string) => localStorage.setItem(PREFIX + key, value),
  remove: async (key: string) => localStorage.removeItem(PREFIX + key),
};
