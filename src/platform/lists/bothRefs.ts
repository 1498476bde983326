import type { Ref } from 'react';

/** For a view that two want to hold. */
export const bothRefs =
  <T>(...refs: (Ref<T> | undefined)[]) =>
  (view: T | null) => {
    for (const ref of refs) {
      if (typeof ref === 'function') ref(view);
      else if (ref) ref.current = view;
    }
  };
