import { useEffect, useState } from 'react';

/** False until the view that asks has been there for so long. */
export const useHasPassed = (ms: number) => {
  const [hasPassed, setHasPassed] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setHasPassed(true), ms);
    return () => clearTimeout(timer);
  }, [ms]);
  return hasPassed;
};
