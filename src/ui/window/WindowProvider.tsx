import { useSyncExternalStore, type ReactNode } from 'react';

import { ClosingContext, openWindows } from './openWindows';
import { Covered } from '../layout/Covered';

/** Where the windows of `FullWindow` are drawn: above everything that it wraps. */
export function WindowProvider({ children }: { children: ReactNode }) {
  const windows = useSyncExternalStore(openWindows.subscribe, openWindows.get, openWindows.get);
  return (
    <>
      <Covered isCovered={windows.some(({ closing }) => !closing)}>{children}</Covered>
      {windows.map(({ id, content, closing }) => (
        <ClosingContext key={id} value={closing}>
          {content}
        </ClosingContext>
      ))}
    </>
  );
}
