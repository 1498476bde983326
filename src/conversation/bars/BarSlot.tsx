import { useState, type ReactNode } from 'react';

import { Folding } from '@/ui/layout/Folding';

/** For a bar above the composer, or nothing: the messages glide when it comes and goes. */
export function BarSlot({ children }: { children: ReactNode }) {
  const [bar, setBar] = useState(children);
  // The last one stays to be seen while it folds away.
  if (children && children !== bar) setBar(children);
  return <Folding open={!!children}>{bar}</Folding>;
}
