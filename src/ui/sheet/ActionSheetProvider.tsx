import {
  createContext,
  useCallback,
  useContext,
  useEffect,
  useMemo,
  useState,
  useSyncExternalStore,
  type ReactNode,
} from 'react';

import { onHardwareBack } from '@/platform/hardwareBack';
import { dismissKeyboard } from '@/platform/typing/keyboard';
import { untilLogout } from '@/store/sameSession';

import { createSheetHost, normalizeButtons } from './host';
import type { SheetOverlay } from './SheetOverlay';
import type { ShowActionSheet } from './types';
import { Covered } from '../layout/Covered';
import { useMakingWay } from '../makingWay';

const ShowContext = createContext<ShowActionSheet>(() => {});
const EndContext = createContext({ dismiss() {}, dropQuestion() {} });
const OpenContext = createContext(false);

interface ActionSheetProviderProps {
  /** What draws them: only the shell knows how to load it after the first screen. */
  Overlay: typeof SheetOverlay;
  children: ReactNode;
}

/** The one place where dialogs and menus appear: above everything that it wraps. */
export function ActionSheetProvider({ Overlay, children }: ActionSheetProviderProps) {
  const [host] = useState(createSheetHost);
  const state = useSyncExternalStore(host.subscribe, host.getState, host.getState);
  const open = state.request !== null;

  const show = useCallback<ShowActionSheet>(
    (title, message, buttons, anchor, reactions, onDismiss) => {
      host.show({
        title,
        message,
        buttons: normalizeButtons(buttons),
        anchor,
        reactions,
        onDismiss,
      });
      // Only what has an anchor finds a place above the keyboard.
      if (!anchor) dismissKeyboard();
    },
    [host],
  );

  useEffect(() => (open ? onHardwareBack(() => host.cancel()) : undefined), [open, host]);
  useMakingWay(host.dismiss);

  return (
    <ShowContext value={show}>
      <Covered isCovered={open && !state.closing}>
        <EndContext value={host}>
          <OpenContext value={open}>{children}</OpenContext>
        </EndContext>
      </Covered>
      {state.request && <Overlay host={host} state={state} request={state.request} />}
    </ShowContext>
  );
}

/** What became of a request after its user has left is nothing for the next one to read. */
function useUntilLogout(show: ShowActionSheet): ShowActionSheet {
  const [isSameSession] = useState(untilLogout);
  return useCallback((...sheet) => isSameSession() && show(...sheet), [isSameSession, show]);
}

export const useActionSheet = () => useUntilLogout(useContext(ShowContext));

/** Closes what is open without choosing anything, say when the session ends. */
export const useDismissActionSheet = () => useContext(EndContext).dismiss;

/** Closes an open menu or question, for when what it is about is gone. */
export const useDropQuestion = () => useContext(EndContext).dropQuestion;

/** True until the sheet has finished closing. */
export const useActionSheetOpen = () => useContext(OpenContext);

export const withKeyboardDown =
  <Args extends unknown[]>(fn: (...args: Args) => void, after: () => void) =>
  (...args: Args) => {
    fn(...args);
    after();
  };

/** The keyboard goes away for a menu with an anchor, too. */
export function useKeyboardSafeSheet(): ShowActionSheet {
  const show = useContext(ShowContext);
  // Lists keep their rows as long as this function stays the same.
  return useUntilLogout(useMemo(() => withKeyboardDown(show, dismissKeyboard), [show]));
}
