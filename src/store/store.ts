import { configureStore } from '@reduxjs/toolkit';

import { rootReducer } from './rootReducer';

/** A store of its own for a test; the app has the one below. */
export const createStore = () =>
  configureStore({
    reducer: rootReducer,
    // The checks walk the whole state after every action, which a store with thousands of chats can't afford.
    middleware: (defaults) => defaults({ serializableCheck: false, immutableCheck: false }),
  });

export const store = createStore();
