import { useEffect, useRef } from 'react';

/** For what comes late: whether the view is still there. */
export const useIsThere = () => {
  const isThere = useRef(false);
  useEffect(() => {
    isThere.current = true;
    return () => {
      isThere.current = false;
    };
  }, []);
  return isThere;
};
