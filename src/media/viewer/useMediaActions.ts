/*
 * Ties the viewer's buttons to the media actions. `run` picks the call for a kind, awaits its
 * result and turns it into a text; `busy` lasts as long as the call, `flash` a fixed time after
 * it.
 */
import { useEffect, useRef, useState } from 'react';

import { useIsThere } from '@/ui/useIsThere';

import {
  copyImage,
  saveAll,
  saveMedia,
  shareMedia,
  type ActionResult,
} from '../actions/mediaActions';
import type { MediaItem } from '../mediaItem';

export type ActionKind = 'copy' | 'save' | 'share' | 'saveAll';

const FLASH_MS = 1800;

/**
 * Null shows nothing: a share that succeeds passes silently, while one that fails still gets its
 * text from FAILED.
 */
const DONE: Record<ActionKind, string | null> = {
  copy: 'Изображение скопировано',
  save: 'Сохранено в галерею',
  share: null,
  saveAll: 'Сохранено',
};

const FAILED: Record<Exclude<ActionResult, 'ok'>, string> = {
  denied: 'Нет доступа к фото',
  unsupported: 'Недоступно',
  error: 'Не удалось',
};

/** Runs one action at a time, and says for a moment what came of it. */
export function useMediaActions(items: readonly MediaItem[], item: MediaItem) {
  const [busy, setBusy] = useState<ActionKind | null>(null);
  // An object and not the bare text, so that the same message twice is a new value and starts the
  // timer afresh.
  const [flash, setFlash] = useState<{ text: string } | null>(null);
  // A second press can come before `busy` is rendered; a ref is seen at once.
  const isRunning = useRef(false);
  const isThere = useIsThere();

  useEffect(() => {
    if (!flash) return;
    const timer = setTimeout(() => setFlash(null), FLASH_MS);
    return () => clearTimeout(timer);
  }, [flash]);

  // A run keeps to the item in view when it was pressed, even if the page is turned meanwhile.
  const actions: Record<ActionKind, () => Promise<ActionResult>> = {
    copy: () => copyImage(item),
    save: () => saveMedia(item),
    share: () => shareMedia(item, () => isThere.current),
    saveAll: () => saveAll(items),
  };

  const run = async (kind: ActionKind) => {
    if (isRunning.current) return;
    isRunning.current = true;
    setBusy(kind);
    const result = await actions[kind]();
    isRunning.current = false;
    setBusy(null);
    const text = result === 'ok' ? DONE[kind] : FAILED[result];
    if (text) setFlash({ text });
  };

  return { busy, flash: flash?.text, run };
}
